/*
 * Maps the addresses of the appointment pages to components that are imported when needed, which
 * keeps each page out of the initial bundle. All of them pass the same guard. The list, the
 * details and the check-in also carry the openToLimitedAccess data, while the two pages for
 * requesting an appointment do not.
 */
import { mapToCanActivate, type Routes } from '@angular/router';
import { AppointmentsAccessGuard } from '../../core/guards/appointments-access-guard';
import { openToLimitedAccess } from '../../core/guards/page-access';

/**
 * One array for all the routes below, so a change here affects each of them.
 */
const canActivate = mapToCanActivate([AppointmentsAccessGuard]);

export const appointmentsRoutes: Routes = [
  {
    path: 'pages/appointments',
    data: openToLimitedAccess,
    canActivate,
    loadComponent: () => import('./appointments-page').then((m) => m.AppointmentsPage),
  },
  {
    path: 'pages/appointments/detail/:id',
    data: { ...openToLimitedAccess, preload: 'last' },
    canActivate,
    loadComponent: () => import('./appointment-detail-page').then((m) => m.AppointmentDetailPage),
  },
  {
    path: 'pages/appointments/checkin/:id',
    data: { ...openToLimitedAccess, preload: 'last' },
    canActivate,
    loadComponent: () => import('./check-in/check-in-component').then((m) => m.CheckInComponent),
  },
  {
    path: 'pages/appointments/request-appointment',
    data: { preload: 'last' },
    canActivate,
    // The data here lacks openToLimitedAccess, unlike that of the routes above. The same goes for
    // the next route.
    loadComponent: () => import('./request-appointment/request-appointment-page').then((m) => m.RequestAppointmentPage),
  },
  {
    path: 'pages/appointments/available-appointment',
    data: { preload: 'last' },
    canActivate,
    loadComponent: () =>
      import('./request-appointment/available-appointment-page').then((m) => m.AvailableAppointmentPage),
  },
];
