import { TestBed } from '@angular/core/testing';
import { TelehealthActions } from '../../visits/telehealth-actions';
import { TelehealthStore } from '../../visits/telehealth-store';
import type { WhiteboardShape } from '../../visits/whiteboard-shape';
import { MeetingMediaService } from '../connection/meeting-media-service';
import { AudioVideoController } from '../devices/audio-video-controller';
import { WhiteboardTelehealthService } from './whiteboard-telehealth-service';

const shapes = (...ids: string[]) => ids.map((id) => ({ id, action: 1 }) as const);

function open(controller = {}) {
  TestBed.configureTestingModule({
    providers: [
      { provide: MeetingMediaService, useValue: {} },
      { provide: AudioVideoController, useValue: controller },
    ],
  });
  return TestBed.inject(WhiteboardTelehealthService);
}

it('keeps what is drawn until a board opens, and nothing for the next one', () => {
  const service = open();
  const receive = (data: unknown) => {
    TestBed.inject(TelehealthStore).dispatch(
      TelehealthActions.UPDATE_WHITEBOARD_DATA({ data: data as WhiteboardShape[] }),
    );
  };
  service.init();
  receive(shapes('a', 'b'));
  receive('nonsense');
  receive(shapes('c'));

  const lists: unknown[] = [];
  service.whiteboardData$.subscribe((list) => lists.push(list));
  service.activate();
  receive(shapes('d'));
  expect(lists).toEqual([shapes('a', 'b', 'c'), shapes('d')]);
  service.deactivate();
  expect(service.whiteboardData$.value).toEqual([]);
});

it('sends no faster than the meeting takes it, in order, until the visit ends', () => {
  vi.useFakeTimers();
  const sent: string[] = [];
  const service = open({
    sendDataMessage: (_: string, [shape]: readonly WhiteboardShape[]) => sent.push(shape?.id ?? ''),
  });
  const store = TestBed.inject(TelehealthStore);
  const ids = Array.from({ length: 300 }, (_, at) => String(at));
  for (const id of ids) service.sendWhiteboardData(shapes(id));
  expect(sent).toEqual(['0']);
  for (const second of [1, 2]) {
    vi.advanceTimersByTime(1000);
    expect(sent.length).toBeLessThanOrEqual(100 * second + 1);
  }
  expect(sent).toEqual(ids.slice(0, sent.length));
  expect(sent.length).toBeGreaterThan(150);

  const { length } = sent;
  store.dispatch(TelehealthActions.LEAVE_MEETING());
  vi.advanceTimersByTime(5000);
  store.dispatch(TelehealthActions.PREPARE_MEETING({ sessionId: 'next' }));
  service.sendWhiteboardData(shapes('next'));
  vi.advanceTimersByTime(5000);
  expect(sent.slice(length)).toEqual(['next']);
  vi.useRealTimers();
});
