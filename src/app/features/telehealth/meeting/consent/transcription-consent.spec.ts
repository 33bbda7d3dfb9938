/*
 * Tests how a patient or guest is asked to agree to the transcription of a visit, and who is told
 * the answer. Fakes stand in for the channel, the overlay and both session services: status
 * messages go in through `hear`, an open question is answered through `questions`, and whatever is
 * sent lands in `did`, in order. `enter` brings a test into the meeting, and `settle` lets effects
 * and promises finish before anything is checked. The channel is shared by all tests, so a test
 * that closes it has to open it again.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { BehaviorSubject, defer, first, firstValueFrom, of, Subject, throwError } from 'rxjs';
import { GuestSessionService } from '../../../../api/telehealth/guest-session-service';
import { PatientSessionService } from '../../../../api/telehealth/patient-session-service';
import { Overlays } from '../../../../base/feedback/overlays';
import { TelehealthActions as TH } from '../../visits/telehealth-actions';
import { TelehealthStore } from '../../visits/telehealth-store';
import type { LocalAttendee } from '../connection/room-connection-service';
import { MeetingPageLock } from '../controls/meeting-page-lock';
import { Visitor } from '../visitor/visitor';
import { TranscriptionQuestion } from '../way-in/transcription-question';
import { type ConsentAnswer, ConsentChannel } from './consent-channel';
import { TranscriptionConsentService } from './transcription-consent-service';

/**
 * Holds broadcasts as ['everybody', answer] and reports to the practice as [what, uid, answer]. A
 * report that fails leaves no entry.
 */
const did: unknown[] = [];
let isPracticeDown = false;
/**
 * `defer` reads `isPracticeDown` at each subscription, so a retry of the same observable can
 * succeed once the practice is back.
 */
const note = (what: string) => (_sessionId: string, uid: string, answer: object) =>
  defer(() => {
    if (isPracticeDown) return throwError(() => new Error('offline'));
    did.push([what, uid, answer]);
    return of(null);
  });
/** One function for each open question, which answers it. */
const questions: ((role?: string) => void)[] = [];
/**
 * Stays pending until a test calls the function in `questions` or the signal aborts; an abort
 * resolves with undefined, as no role was chosen.
 */
const askAlert = (_: unknown, signal?: AbortSignal) =>
  new Promise<string | undefined>((resolve) => {
    const close = (role?: string) => {
      // Leaves only open questions in the list, so its length tells how many are showing.
      questions.splice(questions.indexOf(close), 1);
      resolve(role);
    };
    questions.push(close);
    signal?.addEventListener('abort', () => {
      // Skips questions that are already answered: `indexOf` would give -1 for them, and `splice`
      // would then remove another question from the end.
      if (questions.includes(close)) close();
    });
  });
/**
 * The first tick runs pending effects, the timeout lets promises resolve, and the second tick runs
 * the effects they caused. It waits for a real timeout, so it would hang under fake timers that
 * nobody advances.
 */
const settle = async () => {
  TestBed.tick();
  await new Promise((resolve) => setTimeout(resolve));
  TestBed.tick();
};

/**
 * Whoever subscribes to `isOpen$` gets one true and completion: at once while this is true,
 * otherwise as soon as it becomes true.
 */
const isChannelOpen$ = new BehaviorSubject(true);
const channel = {
  localParticipantAdded$: new Subject<LocalAttendee>(),
  statusChanged$: new Subject<{ status: string; consentId: string }>(),
  answerReceived$: new Subject<Pick<ConsentAnswer, 'accepted' | 'consentId'>>(),
  isOpen$: isChannelOpen$.pipe(first(Boolean)),
  broadcast: (answer: ConsentAnswer) => did.push(['everybody', answer]),
};
/**
 * Sends each status under the same consent id, 'c1', which the answers are expected to carry.
 */
const hear = (...statuses: string[]) => {
  for (const status of statuses) channel.statusChanged$.next({ status, consentId: 'c1' });
};
let consent: TranscriptionConsentService;

let guest: string | undefined;
const visitor: Pick<Visitor, 'prepareConsent'> = {
  prepareConsent: (service) => {
    if (guest) service.initializeForGuest(guest);
    else service.initializeForPatient({ patientUid: 'p1' });
  },
};

/**
 * The order matters: `guest` is set before the question is prepared, and the attendee is announced
 * last, because a Subject doesn't repeat its values for late subscribers.
 */
async function enter(guestId?: string): Promise<void> {
  guest = guestId;
  TestBed.inject(TelehealthStore).dispatch(TH.PREPARE_MEETING({ sessionId: 's1' }));
  TestBed.inject(TranscriptionQuestion).prepare();
  const attendee = { attendeeId: 'a1', name: 'Maya' };
  channel.localParticipantAdded$.next({ attendee, sessionId: 's1', appointmentUid: 'u1' });
  await settle();
}

beforeEach(() => {
  // Empties the arrays in place, since the fakes hold on to these same two arrays.
  did.length = questions.length = 0;
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      MeetingPageLock,
      TranscriptionQuestion,
      { provide: ConsentChannel, useValue: channel },
      { provide: Overlays, useValue: { askAlert } },
      { provide: Visitor, useValue: visitor },
      {
        provide: PatientSessionService,
        useValue: { v1PatientsPatientUidSessionsSessionIdTranscribeConfirmPost: note('practice, of a patient') },
      },
      {
        provide: GuestSessionService,
        useValue: { v1GuestGuestIdSessionsSessionIdTranscribeConfirmPost: note('practice, of a guest') },
      },
    ],
  });
  consent = TestBed.inject(TranscriptionConsentService);
});

// Runs after a failed test, too, so that neither fake timers nor the outage reach the next one.
afterEach(() => {
  vi.useRealTimers();
  isPracticeDown = false;
});

// Repeated statuses must not ask again: 'waiting-consent', 'in-progress', 'in-progress', 'paused'
// gives a single true, and a paused transcription still counts as recording. 'not-started' adds
// the false that takes the question back.
it.each<[string[], boolean[], boolean]>([
  [['waiting-consent'], [true], false],
  [['waiting-consent', 'in-progress', 'in-progress', 'paused'], [true], true],
  [['in-progress', 'not-started'], [true, false], false],
  [['in-progress', 'not-started', 'waiting-consent'], [true, false, true], false],
])('after %j has asked and taken it back: %j, and records: %s', async (statuses, questions, isRecording) => {
  const asked: boolean[] = [];
  consent.showTranscriptionConsentPopup$.subscribe((isAsked) => asked.push(isAsked));
  hear(...statuses);
  expect(asked).toEqual(questions);
  expect(await firstValueFrom(consent.recordingInprogress$)).toBe(isRecording);
});

const toAll = (accepted: boolean) => ['everybody', { accepted, attendeeId: 'a1', name: 'Maya', consentId: 'c1' }];
// Everybody in the meeting is told before the practice. A guest's report also carries the name,
// and closing the question by the backdrop tells nobody.
it.each([
  ['confirm', undefined, [toAll(true), ['practice, of a patient', 'p1', { accepted: true, appointmentUid: 'u1' }]]],
  ['cancel', undefined, [toAll(false), ['practice, of a patient', 'p1', { accepted: false, appointmentUid: 'u1' }]]],
  [
    'confirm',
    'g1',
    [toAll(true), ['practice, of a guest', 'g1', { accepted: true, appointmentUid: 'u1', guestName: 'Maya' }]],
  ],
  ['backdrop', undefined, []],
])('tells the answer "%s" of guest %s', async (role, guestId, steps) => {
  await enter(guestId);
  hear('waiting-consent');
  await settle();
  questions[0]?.(role);
  await settle();
  expect(did).toEqual(steps);
});

it('keeps the answer while the connection is lost', async () => {
  await enter();
  hear('waiting-consent');
  await settle();
  isChannelOpen$.next(false);
  questions[0]?.('confirm');
  await settle();
  expect(did).toEqual([]);
  isChannelOpen$.next(true);
  // Needs no `settle`: opening the channel delivers both the broadcast and the report
  // synchronously.
  expect(did).toHaveLength(2);
});

it('tells the practice again what got lost, but nothing that has been answered again', async () => {
  await enter();
  // Comes after `enter`, whose `settle` needs the real timeout.
  vi.useFakeTimers();
  isPracticeDown = true;
  consent.handleTranscriptionRequest(false);
  await vi.advanceTimersByTimeAsync(500);
  // Answers anew while the practice is still down, so the first answer is outdated before it could
  // be delivered.
  consent.handleTranscriptionRequest(true);
  isPracticeDown = false;
  await vi.advanceTimersByTimeAsync(20_000);
  // Leaves out the two broadcasts, which don't depend on the practice. Of the reports, only the
  // later answer may arrive, and only once.
  expect(did.slice(2)).toEqual([['practice, of a patient', 'p1', { accepted: true, appointmentUid: 'u1' }]]);
});

it('takes the question back when the provider does', async () => {
  await enter();
  hear('waiting-consent');
  await settle();
  expect(questions).toHaveLength(1);
  hear('not-started');
  await settle();
  expect([questions.length, did]).toEqual([0, []]);
});

it('takes the question back when somebody else declines this very request', async () => {
  await enter();
  hear('waiting-consent');
  await settle();
  // Neither of these two may close the question: the first accepts, and the second declines
  // another request.
  channel.answerReceived$.next({ accepted: true, consentId: 'c1' });
  channel.answerReceived$.next({ accepted: false, consentId: 'an older one' });
  expect(questions).toHaveLength(1);
  channel.answerReceived$.next({ accepted: false, consentId: 'c1' });
  await settle();
  expect([questions.length, did]).toEqual([0, []]);
  expect(TestBed.inject(MeetingPageLock).isHeld).toBe(false);
});

// The steps are functions because this table is built before `beforeEach` has set `consent` and
// the test module.
it.each([
  ['asks', () => undefined, 1],
  [
    'doesn’t ask',
    () => {
      consent.hideConsentAlert();
    },
    0,
  ],
  [
    'doesn’t ask',
    () => {
      TestBed.inject(TelehealthStore).dispatch(TH.LEAVE_MEETING());
    },
    0,
  ],
])('%s after the patient has joined', async (_, meanwhile, count) => {
  await enter();
  const joined$ = new Subject<void>();
  // Holds the lock as joining does, until `joined$` completes. The question has to wait that long,
  // and may have become pointless by then.
  TestBed.inject(MeetingPageLock).during(joined$).subscribe();
  await settle();
  hear('waiting-consent');
  await settle();
  expect(questions).toEqual([]);
  meanwhile();
  joined$.complete();
  await settle();
  expect(questions).toHaveLength(count);
});
