/*
 * Renders single tiles, the speaker view and the speaker's name against the real store, with only
 * the media service faked. Specs dispatch actions through `send` and poll `look`, which sums up
 * the page as a name and two flags. Polling is needed because `settled` holds back people and
 * speakers for 200 ms and the effects run later than the dispatch.
 */
import type { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import type { Action } from '@ngrx/store';
import { provideTranslateService } from '@ngx-translate/core';
import { defer, of } from 'rxjs';
import { appEnvironment, EnvironmentToken } from '../../../../core/config/environment';
import { TelehealthActions } from '../../visits/telehealth-actions';
import type { TelehealthParticipant } from '../../visits/telehealth-state';
import { TelehealthStore } from '../../visits/telehealth-store';
import { getOrCreateVideoElement } from '../../visits/video-element';
import { MeetingMediaService } from '../connection/meeting-media-service';
import { ActiveSpeakerComponent } from './active-speaker-component';
import { SingleViewComponent } from './single-view-component';
import { SpeakerModeComponent } from './speaker-mode-component';

/** Puts pictures where it is told, as the meeting library does. */
class FakeMedia {
  /**
   * The container of each identity, kept because `startVideoStream` is told only the identity.
   */
  private readonly places = new Map<string, HTMLElement>();
  readonly videoPreferenceManager = { showOnly: vi.fn() };
  connectRemoteGuestUser(identity: string, _attendeeId: string, container: HTMLElement) {
    this.places.set(identity, container);
  }
  /**
   * With `defer` the container is looked up on subscription, not when the method is called.
   */
  startVideoStream = vi.fn((identity: string) =>
    defer(() => of(getOrCreateVideoElement(this.places.get(identity), identity))),
  );
  startVideoInputPreviewStream = vi.fn((_camera: unknown, container: HTMLElement, _status: string, identity: string) =>
    Promise.resolve(getOrCreateVideoElement(container, identity)),
  );
}

/**
 * A connected, audible patient who is somebody else. Specs override only what matters to them, and
 * the name equals the id, so that expectations can use either.
 */
const person = (attendeeId: string, more: Partial<TelehealthParticipant> = {}): TelehealthParticipant => ({
  attendeeId,
  name: attendeeId,
  externalId: null,
  type: 'Patient',
  isConnected: true,
  isLocal: false,
  isMuted: false,
  ...more,
});
/**
 * The action that gives a participant a video tile. Sent again with the same tile id, it serves to
 * change the paused flag.
 */
const tileOf = (boundAttendeeId: string, tileId: number, paused = false) =>
  TelehealthActions.ADD_VIDEO_STATE({ tileId, boundAttendeeId, boundExternalUserId: '', active: true, paused });

/**
 * Has to run once at the start of a spec: it configures the `TestBed` before the store is injected
 * from it.
 */
function openVisit() {
  const media = new FakeMedia();
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: EnvironmentToken, useValue: appEnvironment },
      { provide: MeetingMediaService, useValue: media },
    ],
  });
  const store = TestBed.inject(TelehealthStore);
  const send = (...actions: Action[]) => {
    for (const action of actions) store.dispatch(action);
  };
  const render = (component: Type<unknown>, inputs: Record<string, unknown> = {}) => {
    const fixture = TestBed.createComponent(component);
    // Inputs are set through the component's reference, since signal inputs cannot be assigned
    // from outside.
    const setInputs = (values: Record<string, unknown>) => {
      for (const [name, value] of Object.entries(values)) fixture.componentRef.setInput(name, value);
    };
    setInputs(inputs);
    const element = fixture.nativeElement as HTMLElement;
    /** The name, whether it stands on a picture, and whether there is one. */
    const look = () => [
      element.querySelector('.cut')?.textContent,
      !!element.querySelector('.name'),
      !!element.querySelector('video'),
    ];
    return { setInputs, look };
  };
  return { media, send, render };
}

/**
 * The tuples match the order in `look`: the name, whether it stands on a picture, whether there is
 * a video.
 */
const alone = (name: string) => [name, false, false];
const withPicture = (name: string) => [name, true, true];

describe('somebody in the visit', () => {
  it('is a name until there is a picture, and again when it has gone', async () => {
    const { send, render } = openVisit();
    send(TelehealthActions.NEW_PARTICIPANT({ participant: person('sam') }));
    const { look, setInputs } = render(SingleViewComponent, { attendeeId: 'sam' });
    await expect.poll(look).toEqual(alone('sam'));
    // The tile exists now, but `showParticipant` returns before it asks for a stream.
    send(tileOf('sam', 1, true)); // paused: the connection is still too weak
    await expect.poll(look).toEqual(alone('sam'));
    send(tileOf('sam', 1));
    await expect.poll(look).toEqual(withPicture('sam'));
    // This is the component's own input, not the meeting's pause: it removes the picture, while a
    // weak connection would leave the last one standing.
    setInputs({ paused: true });
    await expect.poll(look).toEqual(alone('sam'));
    setInputs({ paused: false });
    await expect.poll(look).toEqual(withPicture('sam'));
    send(TelehealthActions.REMOVE_VIDEO_STATE({ tileId: 1 }));
    await expect.poll(look).toEqual(alone('sam'));
  });

  it('sees their own camera while it is on, and never after the visit', async () => {
    const { media, send, render } = openVisit();
    send(TelehealthActions.NEW_PARTICIPANT({ participant: person('maya', { isLocal: true }) }));
    const { look } = render(SingleViewComponent, { attendeeId: 'self-preview' });
    send(TelehealthActions.ENABLE_CAMERA({ enabled: true }));
    await expect.poll(look).toEqual(withPicture('maya'));
    send(TelehealthActions.ENABLE_CAMERA({ enabled: false }));
    await expect.poll(look).toEqual(alone('maya'));
    // The order matters: the visit is over before the camera goes on, so `isOff` must keep the
    // preview from starting.
    send(TelehealthActions.LEAVE_MEETING(), TelehealthActions.ENABLE_CAMERA({ enabled: true }));
    // Polling cannot show that something does not happen. 300 ms is longer than the 200 ms of
    // `settled`, so delayed updates have arrived by then.
    await new Promise((resolve) => setTimeout(resolve, 300));
    // The one call is from the first time the camera was turned on.
    expect(media.startVideoInputPreviewStream).toHaveBeenCalledOnce();
  });
});

describe('the speaker’s picture', () => {
  it('is the provider’s while nobody else speaks, and the only one that is sent', async () => {
    const { media, send, render } = openVisit();
    const others = [person('sam'), person('provider', { type: 'Provider' })];
    // The session's own attendee id has to be known, or "maya" would count as a speaker like
    // everybody else.
    send(
      TelehealthActions.MY_SESSION_MODIFIED({ attendeeId: 'maya' }),
      ...others.map((participant) => TelehealthActions.NEW_PARTICIPANT({ participant })),
    );
    const { look } = render(SpeakerModeComponent);
    await expect.poll(look).toEqual(alone('provider'));
    // "maya" is skipped as the patient, which leaves "sam". With "maya" alone no speaker is left,
    // and the view falls back to the provider.
    send(TelehealthActions.ACTIVE_SPEAKERS_CHANGED({ attendeeIds: ['maya', 'sam'] }));
    await expect.poll(look).toEqual(alone('sam'));
    // Only the last call is compared, because the effect also runs for earlier states, such as the
    // provider's turn.
    expect(media.videoPreferenceManager.showOnly.mock.lastCall).toEqual([2, ['sam']]);
    send(TelehealthActions.ACTIVE_SPEAKERS_CHANGED({ attendeeIds: ['maya'] }));
    await expect.poll(look).toEqual(alone('provider'));
  });
});

it('names the first speaker whom the patient can hear, besides themselves', async () => {
  const { send, render } = openVisit();
  const people = [person('maya', { isLocal: true }), person('sam', { isMuted: true }), person('lee')];
  send(...people.map((participant) => TelehealthActions.NEW_PARTICIPANT({ participant })));
  const { look } = render(ActiveSpeakerComponent);
  // In the first row "maya" is the patient and "sam" is muted, so "lee" is named. In the second
  // "gone" is not among the participants, so there is no name at all.
  for (const [attendeeIds, name] of [
    [['maya', 'sam', 'lee'], 'lee'],
    [['maya', 'sam', 'gone'], undefined],
  ] as const) {
    send(TelehealthActions.ACTIVE_SPEAKERS_CHANGED({ attendeeIds }));
    await expect.poll(() => look()[0]).toBe(name);
  }
});
