/** The addresses of the app's pages. A comment tells what follows as a further segment. */
export const appRoutePaths = {
  login: '/login',
  loginForm: '/login/login',
  forgotPassword: '/login/forgot-password',
  emailSent: '/login/email-sent',
  expiredLink: '/login/expired-link',
  authorize: '/login/authorize',
  selectAccount: '/login/select-account',
  resetPassword: '/reset-password', // followed by the practice's name and the key from the mail
  accountSetup: '/account-setup',
  accountSetupInstructions: '/account-setup/instructions',
  accessCode: '/account-setup/access-code',
  activateAccount: '/account-setup/activate-account',
  onboarding: '/onboarding',
  settings: '/settings',
  leaving: '/leaving',

  guestInstructions: '/guest-access/instructions',
  guestLobby: '/guest-access/lobby',
  telehealth: '/app/telehealth',

  dashboard: '/app/pages/dashboard',
  appointments: '/app/pages/appointments',
  appointmentDetail: '/app/pages/appointments/detail', // followed by the appointment's id
  checkIn: '/app/pages/appointments/checkin', // followed by the appointment's id
  requestAppointment: '/app/pages/appointments/request-appointment',
  availableAppointment: '/app/pages/appointments/available-appointment',
  billing: '/app/pages/billing',
  payment: '/app/pages/payment',
  messages: '/app/pages/messages',
  clinicalForms: '/app/pages/clinical-forms',
  resources: '/app/pages/resources',
  myAccount: '/app/pages/my-account',
} as const;

/** Whether a video visit is on screen: nothing covers it or signs its patient out. */
export function isVisit(url: string): boolean {
  return url.startsWith(appRoutePaths.telehealth);
}
