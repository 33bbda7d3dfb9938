import { TestBed } from '@angular/core/testing';
import { TelehealthActions } from '../../visits/telehealth-actions';
import { TelehealthStore } from '../../visits/telehealth-store';
import type { WhiteboardShape } from '../../visits/whiteboard-shape';
import { MeetingMediaService } from '../connection/meeting-media-service';
import { AudioVideoController } from '../devices/audio-video-controller';
import { WhiteboardTelehealthService } from './whiteboard-telehealth-service';

it('keeps what is drawn until a board opens, and nothing for the next one', () => {
  TestBed.configureTestingModule({
    providers: [
      { provide: MeetingMediaService, useValue: {} },
      { provide: AudioVideoController, useValue: {} },
    ],
  });
  const service = TestBed.inject(WhiteboardTelehealthService);
  const receive = (data: unknown) => {
    TestBed.inject(TelehealthStore).dispatch(
      TelehealthActions.UPDATE_WHITEBOARD_DATA({ data: data as WhiteboardShape[] }),
    );
  };
  const shapes = (...ids: string[]) => ids.map((id) => ({ id, action: 1 }));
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
