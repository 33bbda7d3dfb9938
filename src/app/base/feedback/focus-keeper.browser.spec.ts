/*
 * Opens real Ionic overlays from a small page and checks which element has the focus once they are
 * answered. The page's button is used first and then opens an alert or a menu, and may be disabled
 * or removed before the answer. The focus should return to that button, or go to the title if the
 * button is gone. Results are polled, because overlays appear and buttons wake up with a delay.
 */
import { TestBed } from '@angular/core/testing';
import { initialize } from '@ionic/core/components';
import { TranslateService } from '@ngx-translate/core';
import { Overlays } from './overlays';

function openPage() {
  initialize({ animated: false });
  TestBed.configureTestingModule({
    providers: [{ provide: TranslateService, useValue: { instant: (key: string) => key } }],
  });
  const overlays = TestBed.inject(Overlays);
  document.body.innerHTML = '<main><h1>Appointments</h1><button>Cancel it</button></main>';
  const opener = document.querySelector('button');
  if (!opener) throw new Error('no button');
  // A scripted click doesn't move the focus, so it is set separately.
  opener.focus();
  opener.click();
  return { opener, overlays };
}

async function askFrom(
  whileOpen: (opener: HTMLButtonElement) => void,
  afterwards?: (opener: HTMLButtonElement) => void,
) {
  const { opener, overlays } = openPage();
  const answer = overlays.askAlert({ header: 'Sure?', buttons: [{ text: 'Yes', role: 'yes' }] });
  whileOpen(opener);
  await expect.poll(() => document.querySelector('ion-alert:not(.overlay-hidden) button')).toBeTruthy();
  document.querySelector<HTMLButtonElement>('ion-alert button')?.click();
  await answer;
  afterwards?.(opener);
}

afterEach(() => {
  document.body.innerHTML = ''; // the specs of the next file use the same page
});

/**
 * Undefined while only the body is active, since `:focus` then matches nothing.
 */
const focused = () => document.querySelector(':focus')?.textContent;

it.each([
  ['the button that asked', () => undefined, undefined, 'Cancel it'],
  [
    'a button that slept meanwhile',
    (button: HTMLButtonElement) => (button.disabled = true),
    (button: HTMLButtonElement) => setTimeout(() => (button.disabled = false), 300),
    'Cancel it',
  ],
  [
    'the title, when the button is gone',
    (button: HTMLButtonElement) => {
      button.remove();
    },
    undefined,
    'Appointments',
  ],
  [
    'the title, when a button that slept is gone',
    (button: HTMLButtonElement) => {
      // A removed button isn't visible, so it doesn't count as asleep, although it is disabled:
      // the title gets the focus without a wait.
      button.disabled = true;
      button.remove();
    },
    undefined,
    'Appointments',
  ],
])('gives the focus back to %s', async (_, whileOpen, afterwards, expected) => {
  await askFrom(whileOpen, afterwards);
  // The limit of 2 seconds leaves room for the button that wakes after 300 ms, but fails if a
  // removed one is awaited.
  await expect.poll(focused, { timeout: 2000 }).toBe(expected); // a disabled button is awaited for 5 seconds
});

it('gives it back after a small menu, too', async () => {
  const { opener, overlays } = openPage();
  const answer = overlays.chooseAction([{ text: 'Take a photo', value: 'take' }], 'Card');
  opener.disabled = true;
  await expect.poll(() => document.querySelector('ion-action-sheet:not(.overlay-hidden) button')).toBeTruthy();
  const choice = document.querySelector<HTMLButtonElement>('ion-action-sheet button');
  choice?.focus();
  choice?.click();
  expect(await answer).toBe('take');
  // Still disabled when the answer arrives, so a single attempt to focus it wouldn't be enough.
  setTimeout(() => (opener.disabled = false), 300);
  await expect.poll(focused).toBe('Cancel it');
});
