/*
 * Checks which layout `MeetingLayout` ends up with after a series of store actions, and how often
 * it asks for all pictures on the way. Each case starts from a given layout, dispatches its
 * actions one by one to the store and compares both results. Fake timers step over the 200 ms for
 * which the layout debounces spotlight and sharing.
 */
import { TestBed } from '@angular/core/testing';
import type { Action } from '@ngrx/store';
import { TelehealthActions as TH } from '../../visits/telehealth-actions';
import type { TelehealthLayouts } from '../../visits/telehealth-constants';
import { TelehealthStore } from '../../visits/telehealth-store';
import { MeetingMediaService } from '../connection/meeting-media-service';
import { MeetingLayout } from './meeting-layout';

const choose = (layoutMode: TelehealthLayouts) => TH.UPDATE_LAYOUT_MODE({ layoutMode });
const spotlight = (isSpotlight: boolean) => TH.SPOTLIGHT_MODIFIED({ attendeeId: 'sam', isSpotlight });
const sharing = (isActive: boolean) => TH.UPDATE_SHARING_ATTRIBUTE({ isActive });

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

it.each<[TelehealthLayouts, Action[], TelehealthLayouts, string]>([
  ['speaker', [choose('gallery')], 'gallery', ''],
  ['gallery', [choose('gallery'), choose('speaker')], 'speaker', 'all pictures'],
  ['speaker', [spotlight(true)], 'spotlight', 'all pictures'],
  ['waiting-room', [choose('gallery')], 'waiting-room', ''],
  ['waiting-room', [spotlight(true)], 'spotlight', 'all pictures'],
  ['preview', [spotlight(true)], 'preview', ''],
  ['spotlight', [spotlight(true), choose('gallery')], 'spotlight', ''],
  ['spotlight', [choose('gallery'), spotlight(false)], 'gallery', ''],
  ['gallery', [sharing(true)], 'sharing', 'all pictures'],
  ['waiting-room', [sharing(true)], 'waiting-room', ''],
  ['sharing', [sharing(true), sharing(false)], 'speaker', 'all pictures'],
  ['sharing', [sharing(true), spotlight(true), spotlight(false)], 'sharing', 'all pictures,all pictures'],
  // The provider's app repeats the spotlight whenever somebody joins.
  ['sharing', [spotlight(true), sharing(true), spotlight(true)], 'sharing', 'all pictures,all pictures'],
  ['spotlight', [spotlight(true), sharing(true), sharing(false)], 'spotlight', 'all pictures,all pictures'],
])('from %s', (from, actions, to, received) => {
  const asked: string[] = [];
  const ensureOptimalPreferences = () => asked.push('all pictures');
  const media = { videoPreferenceManager: { showAllAttendees: () => ({ ensureOptimalPreferences }) } };
  TestBed.configureTestingModule({
    providers: [MeetingLayout, { provide: MeetingMediaService, useValue: media }],
  });
  const layout = TestBed.inject(MeetingLayout);
  // Lets the store's initial values pass the debounce first, so they can't disturb the layout set
  // next.
  vi.advanceTimersByTime(200);
  layout.show(from);
  // Forgets what `show(from)` itself has asked for.
  asked.length = 0;
  for (const action of actions) {
    TestBed.inject(TelehealthStore).dispatch(action);
    // Waits after each action; otherwise the debounce would merge a spotlight switched on and off
    // into one.
    vi.advanceTimersByTime(200);
  }
  expect(layout.layoutMode()).toBe(to);
  // Two requests read 'all pictures,all pictures', for instance from sharing to the spotlight and
  // back.
  expect(asked.join()).toBe(received);
});
