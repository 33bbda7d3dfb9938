import type { Routes } from '@angular/router';
import { appointmentsRoutes } from '../features/appointments/appointments-routes';
import { billingRoutes } from '../features/billing/billing-routes';
import { clinicalFormsRoutes } from '../features/clinical-forms/clinical-forms-routes';
import { homeRoutes } from '../features/home/home-routes';
import { messagesRoutes } from '../features/messages/messages-routes';
import { myAccountRoutes } from '../features/my-account/my-account-routes';
import { resourcesRoutes } from '../features/resources/resources-routes';
import { changePasswordRoutes } from '../features/sign-in/change-password/change-password-routes';

/** The pages that are shown in the menu's frame. Each feature brings its own. */
export const menuPages: Routes = [
  ...homeRoutes,
  ...appointmentsRoutes,
  ...billingRoutes,
  ...clinicalFormsRoutes,
  ...messagesRoutes,
  ...resourcesRoutes,
  ...changePasswordRoutes,
  ...myAccountRoutes,
];
