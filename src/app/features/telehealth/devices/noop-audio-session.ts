import { Subject } from 'rxjs';
import type { AudioSessionService } from './audio-session-service';

const nothing = () => Promise.resolve();

/** Does nothing: a browser routes the sound by itself. */
export class NoopAudioSession implements AudioSessionService {
  readonly message$ = new Subject<string>();
  readonly errorMessage$ = new Subject<string>();
  readonly config = nothing;
  readonly register = nothing;
  readonly reset = () => undefined;
  /** @uncalled */
  readonly overrideAudioToSpeaker = nothing;
  /** @uncalled */
  readonly overrideAudioToDefault = nothing;
  /** @uncalled */
  readonly getCurrentOutputs = () => Promise.resolve([]);
}
