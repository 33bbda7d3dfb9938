import { randomUUID } from 'node:crypto';
import { formsOf } from '../portal/clinical-forms.ts';
import type { Service } from '../service.ts';

/** The form service: begins forms that the practice has asked for. */
export const forms: Service = {
  routes: {
    'POST /v1/request-templates/{id}/forms': ({ path, claims }) => {
      const form = formsOf(String(claims['sub'])).find(
        ({ tarnelESignatureRequestId }) => tarnelESignatureRequestId === path['id'],
      );
      if (!form) return [404];
      form.tarnelESignatureFormId = randomUUID();
      return [200, form.tarnelESignatureFormId];
    },
  },
};
