import { state } from '../state.ts';

/** Script by which a portal page talks to the app. First it says that it has opened. */
export const talkToApp = () => `
  const send = (message) => (window.mobileApp ? mobileApp.postMessage(message) : parent.postMessage(message, '*'));
  ${state.arePortalPagesSilent ? '' : "send({ action: 'openSucceed' });"}`;
