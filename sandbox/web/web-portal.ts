import { cardForm } from '../card-processor/card-form.ts';
import type { Service } from '../service.ts';
import { state } from '../state.ts';
import { verify } from '../tokens.ts';
import { backgroundRoutes } from './backgrounds.ts';
import { formPageRoutes } from './form-pages.ts';
import { talkToApp } from './talk-to-app.ts';

/** Pages of the practice's web portal that the app shows, on a phone or in a frame. */
export const webPortal: Service = {
  open: {
    ...backgroundRoutes,
    ...formPageRoutes,
    'GET /zuna/{practice}/lightbox-proxy/': ({ query }) => {
      const isSignedIn = verify(query.get('token') ?? '') && state.refreshTokens.has(query.get('refreshToken') ?? '');
      if (!isSignedIn) return [200, '<!doctype html><title>Sign in</title><p>Please sign in.</p>'];
      const script = `
        ${talkToApp()}
        const tell = (action, { number, expiry }) =>
          send({ action, card: { token: 'token-' + number.slice(-4), last4Digits: number.slice(-4), expirationDate: expiry } });`;
      const name = `${query.get('first') ?? ''} ${query.get('last') ?? ''}`;
      return [200, cardForm(name, { cardDetailsReceived: 'Use this card', close: 'Cancel' }, script)];
    },
  },
};
