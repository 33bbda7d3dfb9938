import type { ClientLogRecord } from '../../src/app/api/portal/client-log-record.ts';
import type { Service } from '../service.ts';
import { state } from '../state.ts';
import { accessCodeRoutes, activationRoutes } from './activation.ts';
import { appointmentRoutes } from './appointments.ts';
import { billingRoutes } from './billing.ts';
import { documentRoutes } from './documents.ts';
import { forgottenPasswordRoutes, passwordRoutes } from './passwords.ts';
import { patientRoutes } from './patient.ts';
import { accountRoutes, signInRoutes } from './sign-in.ts';

/** The patient portal's service. */
export const portal: Service = {
  open: {
    ...signInRoutes,
    ...forgottenPasswordRoutes,
    ...accessCodeRoutes,
    'GET /.well-known/version.json': () => [200, state.versions],
  },
  routes: {
    ...accountRoutes,
    ...patientRoutes,
    ...appointmentRoutes,
    ...billingRoutes,
    ...documentRoutes,
    ...passwordRoutes,
    ...activationRoutes,
    'GET /api/v1/feature-flags/{name}': ({ path }) => [200, state.featureFlags[path['name'] ?? ''] ?? {}],
    'POST /v1/client-logging': ({ body }) => {
      state.logs.push(...(body as ClientLogRecord[]));
      return [204];
    },
  },
};
