import { dropLines } from './notifications/hub.ts';
import type { Routes } from './service.ts';
import { startOver, state } from './state.ts';
import { endVisits, startVisit } from './telehealth/visits.ts';

const escape = (text: string) => text.replace(/[&<>"]/g, (sign) => `&#${String(sign.charCodeAt(0))};`);

/** What a person can do to the practice: each is a button on its page. */
const switches: Readonly<Record<string, () => void>> = {
  'Start a fresh day': startOver,
  'Start the next video visit of every patient': () => {
    for (const patientUid of Object.keys(state.appointments)) startVisit(patientUid);
  },
  'End all video visits': () => {
    for (const patientUid of Object.keys(state.appointments)) endVisits(patientUid);
  },
  'Drop the line to the hub': dropLines,
  'Maintenance on': () => {
    state.maintenance = { message: 'We are putting in new servers.', windowStart: '10:00 PM', windowEnd: '11:00 PM' };
  },
  'Maintenance off': () => {
    state.maintenance = null;
  },
  'Offer a newer version of the app (on the phone only)': () => {
    state.versions.ios.latest = state.versions.android.latest = '1.2.0';
  },
  'Refuse today’s version of the app (on the phone only)': () => {
    state.versions.ios.minimumSupported = state.versions.android.minimumSupported = '1.2.0';
  },
  'Ask for payment before check-in': () => {
    for (const practice of Object.values(state.practices))
      Object.assign(practice, { requirePaymentForSelfCheckIn: true, hasAutoCC: true });
  },
  'Use the scheduler cache (start the app anew)': () => {
    state.featureFlags['SchedulerCacheFeatureFlag'] = {
      useSchedulerCache: { enableForEveryone: true, clientRids: [] },
    };
  },
  'Answer 500 to the next call': () => {
    state.failNext = { status: 500, times: 1 };
  },
  'New terms of use': () => {
    state.termsUid = `terms-${String(Date.now())}`;
  },
  'Answer 503 to the next call': () => {
    state.failNext = { status: 503, times: 1 };
  },
  'Expire all access tokens': () => {
    state.tokensValidFrom = Date.now();
  },
};

const page = () => `<!doctype html>
<html lang="en">
<meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>Sandbox practice</title>
<style>body { max-width: 60rem; margin: 2rem auto; padding: 0 1rem; font: 17px/1.5 system-ui } form { display: inline } button { font: inherit; margin: 0 .5rem .5rem 0 } td { padding-right: 2rem }</style>
<h1>Sandbox practice</h1>
<h2>Who can sign in</h2>
<table>${state.users.map(({ email, password, about }) => `<tr><td>${email}<td>${password}<td>${about}`).join('')}</table>
<h2>Be the practice</h2>
${Object.keys(switches)
  .map((name) => `<form method="post" action="/practice/${encodeURIComponent(name)}"><button>${name}</button></form>`)
  .join('')}
<h2>Mails</h2>
${
  state.mails
    .toReversed()
    .map(({ to, subject, text, links }) => {
      const link = links
        ? `<br>Phone: ${escape(links.phone)}<br><a href="${escape(links.browser)}">Open in the browser</a>`
        : '';
      return `<p><b>${escape(subject)}</b> to ${escape(to)}<br>${escape(text)}${link}`;
    })
    .join('') || '<p>None yet.'
}
`;

const document = (title: string, text: string) =>
  `<!doctype html><html lang="en"><meta charset="utf-8"><title>${title}</title><h1>${title}</h1><p>${text}`;

export const ownPage: Routes = {
  'GET /': () => [200, page()],
  'GET /terms': () => [200, document('Terms of use', 'Be kind.')],
  // The maker's web host
  'GET /web/zuna/users-guide': () => [200, document('User’s guide', 'Sign in, and see what is next.')],
  // Apple's App Store
  'GET /lookup': () => [200, { results: [{ version: state.versions.ios.latest }] }],
  'POST /practice/{name}': ({ path }) => {
    const act = switches[path['name'] ?? ''];
    act?.();
    return [act ? 303 : 404, page()];
  },
};
