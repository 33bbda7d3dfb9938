/** As many appointments, or running visits, are asked for at once. */
export const maxLengthForAppointments = 13;
