import type { Routes } from '../service.ts';
import { state } from '../state.ts';
import { invitations } from '../telehealth/guest-links.ts';
import { button, escape, press } from './html.ts';
import { switches } from './switches.ts';
import { visitsSection } from './visits-section.ts';

const style = `
  body { max-width: 60rem; margin: 2rem auto; padding: 0 1rem; font: 17px/1.5 system-ui }
  h3 { margin-bottom: 0 }
  p { margin: .25rem 0 }
  form { display: inline }
  button { font: inherit; margin: 0 .5rem .5rem 0 }
  td, th { padding-right: 2rem; text-align: left }
`;

/** Sends pressed buttons without a reload, and updates the page each second. */
const script = `
  async function refresh() {
    const { body } = new DOMParser().parseFromString(await (await fetch('/')).text(), 'text/html');
    if (body.innerHTML !== document.body.innerHTML) document.body.innerHTML = body.innerHTML;
  }
  setInterval(refresh, 1000);
  addEventListener('submit', async (event) => {
    event.preventDefault();
    await fetch(event.target.action, { method: 'POST' });
    await refresh();
  });
`;

/** The app's address: its port is the practice's minus 100. */
const appOf = (host: string) => `http://${host.replace(/\d+$/, (port) => String(Number(port) - 100))}`;

const page = (host = '') => `<!doctype html>
<html lang="en">
<head>
<meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>Sandbox practice</title>
<style>${style}</style>
<script>${script}</script>
</head>
<body>
<h1>Sandbox practice</h1>
<p>The app: <a href="${appOf(host)}">${appOf(host)}</a>
<h2>Who can sign in</h2>
<table><tr><th>Email<th>Password<th>Who
${state.users.map(({ email, password, about }) => `<tr><td>${email}<td>${password}<td>${about}`).join('')}</table>
<h2>Mails</h2>
${mails(appOf(host))}
<h2>Video visits: be the provider</h2>
${visitsSection()}
<h2>Be the practice</h2>
${Object.entries(switches)
  .map(([heading, acts]) => `<h3>${heading}</h3>${buttons(acts)}`)
  .join('')}
`;

const buttons = (acts: Readonly<Record<string, () => void>>) =>
  Object.entries(acts)
    .map(([name, act]) => button(name, act))
    .join('');

function mails(app: string): string {
  return [...state.mails.toReversed(), ...invitations(app)]
    .map(({ to, subject, text, links }) => {
      const link = links
        ? `<br>Phone: ${escape(links.phone)}<br><a href="${escape(links.browser)}">Open in the browser</a>`
        : '';
      return `<p><b>${escape(subject)}</b> to ${escape(to)}<br>${escape(text)}${link}`;
    })
    .join('');
}

const document = (title: string, text: string) =>
  `<!doctype html><html lang="en"><meta charset="utf-8"><title>${title}</title><h1>${title}</h1><p>${text}`;

export const ownPage: Routes = {
  'GET /': ({ headers }) => [200, page(headers.host)],
  'GET /terms': () => [200, document('Terms of use', 'Be kind.')],
  'GET /device-check': () => [200, document('Microphone and camera', 'Both work.')],
  // Stands in for the maker's website.
  'GET /web/zuna/users-guide': () => [200, document('User’s guide', 'Sign in, and see what is next.')],
  // Stands in for Apple's App Store.
  'GET /lookup': () => [200, { results: [{ version: state.versions.ios.latest }] }],
  'POST /practice/{button}': ({ path }) => [
    press(path['button']) ? 303 : 404,
    document('Sandbox practice', 'This button is gone.'),
    { Location: '/' },
  ],
};
