import type { ClientLogRecord } from '../../src/app/api/portal/client-log-record.ts';
import { cardEntryRoutes } from '../card-processor/card-processor.ts';
import type { Routes, Service } from '../service.ts';
import { state } from '../state.ts';
import { guestSignInRoutes } from '../telehealth/guests.ts';
import { accessCodeRoutes, activationRoutes } from './activation.ts';
import { appointmentRoutes } from './appointments.ts';
import { billingRoutes } from './billing.ts';
import { clinicalFormRoutes } from './clinical-forms.ts';
import { documentRoutes } from './documents.ts';
import { feedbackRoutes } from './feedback.ts';
import { insurancePhotoRoutes } from './insurance-photos.ts';
import { insuranceRoutes } from './insurance.ts';
import { onboardingRoutes } from './onboarding.ts';
import { forgottenPasswordRoutes, passwordRoutes } from './passwords.ts';
import { patientRoutes } from './patient.ts';
import { paymentRoutes } from './payments.ts';
import { recordRoutes } from './record.ts';
import { accountRoutes, signInRoutes } from './sign-in.ts';

const forEverybody: Routes = {
  'GET /api/v1/feature-flags/{name}': ({ path }) => [200, state.featureFlags[path['name'] ?? ''] ?? {}],
  'POST /v1/client-logging': ({ body }) => {
    state.logs.push(...(body as ClientLogRecord[]));
    return [204];
  },
};

export const portal: Service = {
  open: {
    ...signInRoutes,
    ...guestSignInRoutes,
    ...forgottenPasswordRoutes,
    ...accessCodeRoutes,
    'GET /.well-known/version.json': () => [200, state.versions],
  },
  routes: {
    ...accountRoutes,
    ...patientRoutes,
    ...insuranceRoutes,
    ...recordRoutes,
    ...appointmentRoutes,
    ...billingRoutes,
    ...paymentRoutes,
    ...cardEntryRoutes,
    ...documentRoutes,
    ...insurancePhotoRoutes,
    ...clinicalFormRoutes,
    ...feedbackRoutes,
    ...passwordRoutes,
    ...activationRoutes,
    ...onboardingRoutes,
    ...forEverybody,
  },
  forGuests: forEverybody,
};
