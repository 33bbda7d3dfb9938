/** Addresses that code outside the routers goes to. */
export const appRoutePaths = {
  login: '/login',
  telehealth: '/app/telehealth',
  payment: '/app/pages/payment',
  dashboard: '/app/pages/dashboard',
  appointments: '/app/pages/appointments',
} as const;
