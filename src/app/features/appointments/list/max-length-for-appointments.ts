/** How many appointments, or running visits, are requested at once. */
export const maxLengthForAppointments = 13;
