/*
 * Combines two feature flags and the phone's model into one signal. The general flag comes first;
 * the model is looked up only when that flag is on.
 */
import { inject, Injectable } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { catchError, from, map, type Observable, of, switchMap } from 'rxjs';
import { CompatibilityChecker } from '../../../../core/device/compatibility-checker';
import { TelehealthFeatureFlagService } from '../../flags/telehealth-feature-flag-service';

/** Whether patients can choose their microphone: the practice decides, also by the phone's model. */
@Injectable()
export class AudioButtonSwitch {
  private readonly flags = inject(TelehealthFeatureFlagService);
  private readonly phone = inject(CompatibilityChecker);

  /**
   * False until the first answer comes, so the button doesn't appear and then vanish.
   */
  readonly enableAudioButton = toSignal(
    this.flags.hasEnableAudioButton().pipe(switchMap((isOn) => (isOn ? this.isModelAllowed() : of(false)))),
    { initialValue: false },
  );

  /**
   * The model is put in lower case before the comparison, so "ABC 1" is hidden only by an entry
   * "abc 1". If the list or the model can't be read, the button is allowed.
   */
  private isModelAllowed(): Observable<boolean> {
    return this.flags.getAudioButtonHideForDeviceModels().pipe(
      switchMap((models) => from(this.phone.deviceModel()).pipe(map((model) => !models.includes(model.toLowerCase())))),
      catchError(() => of(true)),
    );
  }
}
