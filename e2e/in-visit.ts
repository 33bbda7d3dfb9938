import type { Browser, Locator, Page } from '@playwright/test';
import { holdAnswer, peopleIn, setReachable } from '../sandbox/meeting/meeting.ts';
import type { state } from '../sandbox/state.ts';
import { answerRequest } from '../sandbox/telehealth/provider.ts';
import type { Visit } from '../sandbox/telehealth/telehealth-state.ts';
import { nextVisitOf, startVisit } from '../sandbox/telehealth/visits.ts';
import { button, expect, signIn } from './walk.ts';

export const maya = 'patient-1001';
export const sam = 'patient-1002';
export const home = (page: Page) => page.getByRole('heading', { name: 'Welcome, Maya' });
/** The large video in a visit, which shows the speaker. */
export const picture = (page: Page) => page.locator('kpt-speaker-mode video');
/** The patient's own video in the corner. */
export const ownPicture = (page: Page) => page.locator('.own video');

/** Waits until a video has shown ten new pictures. Its time runs on even if there are none. */
export async function seeMove(video: Locator): Promise<void> {
  const shown = () => video.evaluate((one: HTMLVideoElement) => one.getVideoPlaybackQuality().totalVideoFrames);
  const before = await shown();
  await expect.poll(shown).toBeGreaterThan(before + 10);
}

/** Waits until somebody in the visit is heard: the patient, as the provider makes no sound here. */
export async function hearPatient({ id }: Visit, options?: { readonly timeout: number }): Promise<void> {
  const since = Date.now() + 500; // by then what was said before has arrived
  await expect.poll(() => peopleIn(id).some(({ heardAt }) => heardAt > since), options).toBe(true);
}

/** Runs `first` while Maya's visit connects, and `second` while it connects again. She must be heard after both. */
export async function changeWhileConnecting(page: Page, first: () => Promise<void>, second = first): Promise<void> {
  const visit = await askToJoin(page);
  const joining = holdAnswer();
  answerRequest(visit, visit.patients[0], true);
  const letIn = await joining;
  await first();
  letIn();
  await expect(picture(page)).toBeVisible();
  await button(page, 'Unmute').click();
  await hearPatient(visit);

  const returning = holdAnswer();
  setReachable(false);
  await expect(button(page, 'Mute')).toBeDisabled();
  setReachable(true);
  const letBackIn = await returning;
  await second();
  letBackIn();
  await expect(button(page, 'Mute')).toBeEnabled();
  await hearPatient(visit);
}

/** A message that screen readers read out. */
export const message = (page: Page, text: string) => page.getByRole('status').getByText(text);

/** Lets a walk hear what a screen reader reads out by itself: a text that comes into a status which was there before. */
export async function listen(page: Page): Promise<() => Promise<string>> {
  await page.addInitScript(() => {
    window.heard = '';
    new MutationObserver((changes) => {
      for (const { target } of changes) {
        const status = (target instanceof Element ? target : target.parentElement)?.closest('[role="status"]');
        if (status && !status.closest('[aria-hidden="true"]')) window.heard += `${status.textContent}\n`;
      }
    }).observe(document, { subtree: true, childList: true, characterData: true });
  });
  return () => page.evaluate(() => window.heard);
}

/** Moves the chat behind "More" in all visits: what others write then shows by itself. */
export function moveChatBehindMore({ featureFlags }: typeof state): void {
  const enableChatButtonRelocation = { enableForEveryone: true, clientRids: [] };
  featureFlags['TelehealthFeatureFlag'] = { enableChatButtonRelocation };
}

/** Opens the waiting room: Maya’s visit begins in three minutes. */
export function openWaitingRoom({ appointments }: typeof state): void {
  const [appointment] = appointments[maya] ?? [];
  if (!appointment) throw new Error('Maya has no appointment');
  appointment.hasPatientCheckedIn = true;
  appointment.startUtc = new Date(Date.now() + 3 * 60_000).toISOString();
}

/** Maya signs in, the provider starts, and she asks to join. */
export async function askToJoin(page: Page): Promise<Visit> {
  await signIn(page, 'maya');
  const visit = startVisit(maya);
  await button(page, 'Join now').click();
  await expect(message(page, 'We told Dr. Elena Ruiz that you’re here.')).toBeVisible();
  return visit;
}

export async function letIn(page: Page, visit: Visit, at = 0): Promise<void> {
  await expect(message(page, 'Please wait to be let in.')).toBeVisible();
  const patient = visit.patients[at];
  if (patient) answerRequest(visit, patient, true);
  await expect(picture(page)).toBeVisible();
}

/** Brings Maya into a running visit, until she sees the provider. */
export async function goIn(page: Page): Promise<Visit> {
  const visit = await askToJoin(page);
  await letIn(page, visit);
  return visit;
}

/** Brings Maya and Sam into the same visit, each on a phone of their own. */
export async function goInTogether(page: Page, browser: Browser, address: string) {
  const phone = await (await browser.newContext({ baseURL: address })).newPage();
  // Both sign in first, since videos keep the processor busy.
  await signIn(page, 'maya');
  await signIn(phone, 'sam');
  await phone.getByRole('button', { name: 'Open' }).first().click();
  const visit = startVisit(sam, nextVisitOf(sam));
  for (const [at, one] of [page, phone].entries()) {
    await button(one, 'Join now').click();
    await letIn(one, visit, at);
  }
  return { visit, phone };
}

/** Whether something lies over the middle of this part, so that a tap there misses it. */
export const isCovered = (part: Locator) =>
  part.evaluate((element) => {
    const { x, y, width, height } = element.getBoundingClientRect();
    const root = element.getRootNode() as Document | ShadowRoot;
    return !element.contains(root.elementFromPoint(x + width / 2, y + height / 2));
  });

export async function swipe(
  page: Page,
  ...places: readonly { readonly x: number; readonly y: number }[]
): Promise<void> {
  const fingers = await page.context().newCDPSession(page);
  for (const [at, place] of places.entries())
    await fingers.send('Input.dispatchTouchEvent', { type: at ? 'touchMove' : 'touchStart', touchPoints: [place] });
  await fingers.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
}

/** The gesture that leads back to the page before. */
export const swipeFromEdge = (page: Page) => swipe(page, ...[5, 100, 200, 300].map((x) => ({ x, y: 400 })));

/** Leaves the visit, and checks that camera and microphone are off. Needs `watchDevices`. */
export async function leave(page: Page): Promise<void> {
  await button(page, 'Leave').click();
  await button(page, 'Yes').click();
  await expect(home(page)).toBeVisible();
  expect(await runningDevices(page)).toEqual([]);
}

declare global {
  interface Window {
    /** All that a screen reader has read out by itself. Needs `listen`. */
    heard: string;
    /** The page's camera and microphones. Needs `watchDevices`. */
    devices: {
      live(): string[];
      /** Makes starting such a device fail with this error, or work again without one. */
      fail(kind: 'audio' | 'video', name?: string): void;
      /** Removes the devices with this text in their label, or brings all back. */
      unplug(text?: string): void;
      /** Stops all devices without a word, as an iPhone does for a phone call. */
      take(): void;
      /** Lets a phone call begin or end on an iPhone. Microphones that are opened meanwhile stay silent. */
      setCall(isOn: boolean): void;
      /** How many devices were opened so far. */
      count(): number;
    };
  }
}

/** The labels of the devices that are running. Needs `watchDevices`. */
export function runningDevices(page: Page): Promise<string[]> {
  return page.evaluate(() => window.devices.live());
}

/** Lets a walk refuse and unplug devices, and see which ones run. */
export function watchDevices(page: Page): Promise<unknown> {
  return page.addInitScript(() => {
    const { mediaDevices } = navigator;
    const open = mediaDevices.getUserMedia.bind(mediaDevices);
    const list = mediaDevices.enumerateDevices.bind(mediaDevices);
    const tracks: MediaStreamTrack[] = [];
    const failures = new Map<string, string | undefined>();
    let unplugged: string | undefined;
    let isInCall = false;
    const isUnplugged = ({ label }: { label: string }) => unplugged !== undefined && label.includes(unplugged);

    mediaDevices.getUserMedia = async (constraints = {}) => {
      const failure = Object.keys(constraints)
        .map((kind) => failures.get(kind))
        .find(Boolean);
      if (failure) throw new DOMException('', failure);
      const stream = await open(constraints);
      tracks.push(...stream.getTracks());
      if (isInCall)
        for (const track of stream.getAudioTracks()) {
          track.stop();
          Object.defineProperty(track, 'muted', { value: true });
        }
      return stream;
    };
    mediaDevices.enumerateDevices = async () => (await list()).filter((device) => !isUnplugged(device));

    const live = () => tracks.filter(({ readyState }) => readyState === 'live');
    window.devices = {
      live: () => live().map(({ label }) => label),
      fail: (kind, name) => failures.set(kind, name),
      unplug: (text) => {
        unplugged = text;
        for (const track of live().filter(isUnplugged)) {
          track.stop();
          track.dispatchEvent(new Event('ended'));
        }
        mediaDevices.dispatchEvent(new Event('devicechange'));
      },
      take: () => {
        for (const track of live()) track.stop();
      },
      setCall: (isOn) => {
        isInCall = isOn;
        if (isOn) window.devices.take();
      },
      count: () => tracks.length,
    };
  });
}
