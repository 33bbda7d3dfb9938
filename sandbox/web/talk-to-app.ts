import { state } from '../state.ts';

/** How a page of the portal speaks to the app, on a phone and in a frame; first of all that it is there. */
export const talkToApp = () => `
  const send = (message) => (window.mobileApp ? mobileApp.postMessage(message) : parent.postMessage(message, '*'));
  ${state.arePortalPagesSilent ? '' : "send({ action: 'openSucceed' });"}`;
