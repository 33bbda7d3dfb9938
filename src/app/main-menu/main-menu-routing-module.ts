import { inject, NgModule } from '@angular/core';
import { RouterModule, type Routes } from '@angular/router';
import { CompatibilityGuard } from '../core/device/compatibility-guard';
import { AppointmentsAccessGuard } from '../core/guards/appointments-access-guard';
import { LimitedAccessGuard } from '../core/guards/limited-access-guard';
import { IdleService } from '../core/idle/idle-service';
import { ChangePasswordLeaveGuard } from '../features/sign-in/change-password/change-password-leave-guard';
import { MainMenuComponent } from './main-menu-component';
import { PlainPage } from './plain-page';

const canActivate = [AppointmentsAccessGuard];

/** Everything below "/app". */
const routes: Routes = [
  { path: 'telehealth', component: PlainPage, canActivate: [LimitedAccessGuard, CompatibilityGuard] },
  {
    path: '',
    component: MainMenuComponent,
    data: { enableTelehealthNotification: true },
    canActivateChild: [LimitedAccessGuard],
    children: [
      {
        path: 'pages/dashboard',
        loadChildren: () => import('../features/home/dashboard/dashboard-module').then((m) => m.DashboardModule),
      },
      {
        path: 'pages/appointments',
        loadComponent: () => import('../features/home/appointments/appointments-page').then((m) => m.AppointmentsPage),
        canActivate,
      },
      {
        path: 'pages/appointments/detail/:id',
        loadComponent: () =>
          import('../features/home/appointments/appointment-detail-page').then((m) => m.AppointmentDetailPage),
        canActivate,
      },
      {
        path: 'pages/appointments/checkin/:id',
        loadComponent: () => import('../features/home/check-in/check-in-component').then((m) => m.CheckInComponent),
        canActivate,
      },
      {
        path: 'pages/appointments/request-appointment',
        loadComponent: () =>
          import('../features/home/request-appointment/request-appointment-page').then((m) => m.RequestAppointmentPage),
        canActivate,
      },
      {
        path: 'pages/appointments/available-appointment',
        loadComponent: () =>
          import('../features/home/request-appointment/available-appointment-page').then(
            (m) => m.AvailableAppointmentPage,
          ),
        canActivate,
      },
      { path: 'pages/payment', component: PlainPage },
      { path: 'pages/billing', component: PlainPage },
      { path: 'pages/messages', component: PlainPage },
      { path: 'pages/clinical-forms', component: PlainPage },
      {
        path: 'pages/resources',
        loadComponent: () => import('../features/forms/resources/resources-page').then((m) => m.ResourcesPage),
      },
      { path: 'pages/my-account', component: PlainPage },
      {
        path: 'pages/my-account/change-password',
        canDeactivate: [ChangePasswordLeaveGuard],
        loadComponent: () =>
          import('../features/sign-in/change-password/my-account-change-password-page').then(
            (m) => m.MyAccountChangePasswordPage,
          ),
      },
      { path: '**', redirectTo: 'pages/dashboard' },
    ],
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class MainMenuRoutingModule {
  constructor() {
    inject(IdleService); // it starts with the end of a visit, also of one that the app was started into
  }
}
