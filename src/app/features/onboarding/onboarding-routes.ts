/*
 * Places the step areas inside the onboarding frame and the insurance photo page beside it, so
 * that the photo page shows without header and footer. Both ask before they are left. The guards
 * of the frame run at every navigation, also between two questions, where the router would
 * otherwise keep the route without asking them again. The service is provided here and thus shared
 * by the frame, the questions and the photo page.
 */
import { NgModule } from '@angular/core';
import { RouterModule, type Routes } from '@angular/router';
import { insurancePhotoRoute } from '../insurance/insurance-routes';
import { askToLeave } from './engine/ask-to-leave';
import { atPosition } from './engine/at-position';
import { OnboardingService } from './engine/onboarding-service';
import { OnboardingPage } from './onboarding-page';

/** One area for each step; its questions stand in `engine/onboarding-step-table.ts`. */
const stepAreas: Routes = [
  {
    path: 'personal-details',
    // The path must equal the step's link in the table. The code is fetched when the step is first
    // opened, so this can fail without a connection.
    loadChildren: () =>
      import('./personal-details/personal-details-routes').then((m) => m.PersonalDetailsRoutingModule),
  },
  {
    path: 'email-addresses',
    loadChildren: () => import('./email-addresses/email-addresses-routes').then((m) => m.EmailAddressesRoutingModule),
  },
  {
    path: 'contact-information',
    loadChildren: () =>
      import('./contact-information/contact-information-routes').then((m) => m.ContactInformationRoutingModule),
  },
  {
    path: 'insurance',
    // Gives a plain list of routes, which loadChildren accepts as well as a module.
    loadChildren: () => import('./insurance/insurance-routes').then((m) => m.ROUTES),
  },
  {
    path: 'credit-card-info',
    loadChildren: () => import('./card/card-routes').then((m) => m.ROUTES),
  },
  {
    path: 'thank-you',
    loadChildren: () => import('./next-up/thank-you-routes').then((m) => m.ThankYouModule),
  },
];

/** The questions that a new patient answers after the first sign-in. */
@NgModule({
  providers: [OnboardingService],
  imports: [
    RouterModule.forChild([
      { ...insurancePhotoRoute, canDeactivate: [askToLeave] },
      {
        path: '',
        component: OnboardingPage,
        canActivate: [atPosition],
        canDeactivate: [askToLeave],
        runGuardsAndResolvers: 'always',
        children: stepAreas,
      },
    ]),
  ],
})
export class OnboardingModule {}
