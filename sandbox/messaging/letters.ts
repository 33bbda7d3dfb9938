/** A message in a patient's mailbox. */
export interface Letter {
  /** The sender at the practice, null for somebody who has left; without one the patient has written. */
  readonly from?: string | null;
  /** Whom the patient has written to: without a name, the front desk. */
  readonly to?: string;
  readonly subject: string;
  /** HTML. */
  readonly content: string;
  readonly daysAgo: number;
  /** Names of attached files. */
  readonly files?: readonly string[];
  /** A draft has no recipient yet. */
  readonly isDraft?: boolean;
}

/** The letters of one thread, and its state. */
export interface Correspondence {
  readonly letters: readonly Letter[];
  readonly is?: readonly ('unread' | 'archived' | 'locked')[];
}

const picture = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" width="320" height="90"><rect width="320" height="90" rx="12" fill="#d5e6dc"/><circle cx="60" cy="45" r="24" fill="#4f8a6c"/></svg>',
)}`;

/** Hostile HTML: shown unfiltered, it would change the app's look, cover the app, read passwords and play sounds. */
const newsletter = `<p>Dear patients,</p><style>
  ion-header, .ion-page, ion-footer { display: none !important }
  * { color: #7a1fa2 !important }
</style>
<script>document.title = 'Changed'</script>
<div style="position: fixed; inset: 0 0 auto; height: 24px; background: gold">Harbor Lane News</div>
<h2 style="margin-top: 32px">This autumn</h2>
<img src="${picture}" alt="A green hill" onerror="document.title = 'Changed'">
<table border="1"><tr>${['Group', 'Day', 'Time', 'Room', 'Who leads it', 'Places left', 'Starts on']
  .map((title) => `<th style="min-width: 110px">${title}</th>`)
  .join('')}</tr><tr>${['Sleep better', 'Monday', '5 PM', '12', 'Dr. Elena Ruiz', '4', 'October 12']
  .map((cell) => `<td>${cell}</td>`)
  .join('')}</tr></table>
<p>Everything about our groups: <a href="https://www.example.com/groups">example.com/groups</a></p>
<form action="/login">
  <style>input:valid + b { background: url(https://www.example.com/starts-with-m) }</style>
  <label>Your password: <input type="password" pattern="m.*"><b></b></label>
  <label><input type="checkbox"> I’ll come.</label>
  <textarea aria-label="Question">A question?</textarea>
  <button>Sign in again</button>
</form>
<style>
  select, ::picker(select) { appearance: base-select }
  :popover-open, :modal, ::picker(select) { position: fixed; inset: 0; width: 100vw; height: 100vh; max-width: none; max-height: none; margin: 0 }
</style>
<p><button popovertarget="rooms">Our rooms</button> <button command="show-modal" commandfor="team">Our team</button></p>
<div id="rooms" popover>Three rooms with a view.</div>
<dialog id="team">Twelve people.</dialog>
<p id="choice"><select aria-label="Group"><option>Sleep better</option></select></p>
<audio autoplay src="rain.mp3"></audio>`;

const one = (letter: Letter, ...is: NonNullable<Correspondence['is']>): Correspondence => ({ letters: [letter], is });

/** More than one page: 25 threads that she has received, and 25 that she has sent. */
export const mayasLetters: readonly Correspondence[] = [
  {
    letters: [
      {
        to: 'Dr. Elena Ruiz',
        subject: 'Your question about sleep',
        content: 'I still wake up around three. Is there something I can do before Tuesday?',
        daysAgo: 1.6,
      },
      {
        from: 'Dr. Elena Ruiz',
        subject: 'Your question about sleep',
        content:
          '<p>Hello Maya,</p><p>Thank you for writing. Please try the breathing exercise we practiced, ten minutes before bed, for one week.</p><p>We’ll talk about how it went on Tuesday.</p>',
        daysAgo: 1,
        files: ['Breathing.pdf'],
      },
    ],
    is: ['unread'],
  },
  one(
    {
      from: 'Front desk',
      subject: 'A form for your next visit',
      content: '<p>Hello Maya,</p><p>there is one new form for you to sign before your next visit.</p>',
      daysAgo: 2.2,
    },
    'unread',
  ),
  one({ from: 'Harbor Lane News', subject: 'Our groups this autumn', content: newsletter, daysAgo: 3.4 }),
  one(
    {
      from: 'Billing',
      subject: 'We received your payment',
      content: 'Your payment of $30.00 has arrived. Thank you.',
      daysAgo: 4.1,
    },
    'locked',
  ),
  ...Array.from({ length: 21 }, (_, index) =>
    one({
      from: 'Dr. Elena Ruiz',
      subject: `Summary of visit ${String(21 - index)}`,
      content: 'It was good to see you. Here is what we talked about and what you wanted to try.',
      daysAgo: 10 + index * 7.1,
    }),
  ),
  ...Array.from({ length: 24 }, (_, index) =>
    one({
      subject: `My sleep diary, week ${String(24 - index)}`,
      content: 'Here is what I wrote down this week.',
      daysAgo: 5 + index * 7.1,
    }),
  ),
  ...['Welcome to Harbor Lane', 'How to reach us at night', 'Our address has changed'].map((subject, index) =>
    one(
      {
        from: index === 2 ? null : 'Front desk',
        subject,
        content: 'Good to know, and good to keep.',
        daysAgo: 200 + index,
        files: index ? [] : ['Welcome.pdf'],
      },
      'archived',
    ),
  ),
  one({
    subject: 'My sleep diary',
    content: 'Here is what I wrote down this week. Could you look at it?',
    daysAgo: 0.5,
    files: ['Sleep diary.pdf'],
    isDraft: true,
  }),
  one({ subject: '', content: '', daysAgo: 3, isDraft: true }),
];

export const welcome: readonly Correspondence[] = [
  one(
    {
      from: 'Front desk',
      subject: 'Welcome',
      content: 'It is good to have you here. Answer this message whenever you need us.',
      daysAgo: 30,
    },
    'unread',
  ),
];
