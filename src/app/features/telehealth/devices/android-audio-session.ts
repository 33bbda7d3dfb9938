/*
 * Passes changes of the headset on to one observer and writes them to `message$`. `register()`
 * starts the detection or replaces the one that runs, and `reset()` ends it. Setting or reading
 * the output only leaves a message and resolves, so shared callers need no case for Android.
 */
import { debounceTime, Subject, type Subscription } from 'rxjs';
import type { AudioOutput, AudioSessionObserver, AudioSessionService } from './audio-session-service';
import { headsetChanges$ } from './headset-changes';

/** Only reports headsets that are plugged in or out: Android routes the sound by itself. */
export class AndroidAudioSession implements AudioSessionService {
  readonly message$ = new Subject<string>();
  readonly errorMessage$ = new Subject<string>();
  private detection: Subscription | undefined;

  config(): Promise<void> {
    return Promise.resolve();
  }

  register(observer: AudioSessionObserver): Promise<void> {
    // Has to be read before the unsubscribing, which would close the subscription. A detection
    // that ended with an error counts as stopped, so its restart is announced again.
    const isDetecting = this.detection && !this.detection.closed;
    this.detection?.unsubscribe();
    // Waits until 300 ms pass without another change, so a burst of changes yields one report, the
    // last.
    this.detection = headsetChanges$.pipe(debounceTime(300)).subscribe({
      next: (change) => {
        this.message$.next('Headphone connection changed');
        observer.headphoneConnectionChanged?.(change);
      },
      error: (error) => {
        this.errorMessage$.next(`Failed to register headset detection: ${String(error)}`);
      },
    });
    if (!isDetecting) this.message$.next('Headset detection started');
    return Promise.resolve();
  }

  reset(): void {
    this.detection?.unsubscribe();
    this.detection = undefined;
  }

  /** @uncalled */
  overrideAudioToSpeaker(): Promise<void> {
    return this.refuse('Audio override');
  }

  /** @uncalled */
  overrideAudioToDefault(): Promise<void> {
    return this.refuse('Audio override');
  }

  /** @uncalled */
  async getCurrentOutputs(): Promise<AudioOutput[]> {
    // Doesn't throw, so the caller gets an empty list.
    await this.refuse('Get current outputs');
    return [];
  }

  private refuse(feature: string): Promise<void> {
    this.message$.next(`${feature} not supported on Android`);
    return Promise.resolve();
  }
}
