/*
 * Holds the present thresholds in one subject, which `load` fills and `read` waits on. They come
 * from the practice's feature flag if it is on, and otherwise from the defaults.
 */
import { inject, Injectable } from '@angular/core';
import { BehaviorSubject, filter, type Observable, take, zip } from 'rxjs';
import type { SignalStrengthConfiguration } from '../api/portal/feature-flags';
import { TelehealthFeatureFlagService } from '../features/telehealth/flags/telehealth-feature-flag-service';

export const defaultSignalStrengthConfiguration: SignalStrengthConfiguration = {
  rttWeakThreshhold: 400,
  rttModerateThreshhold: 200,
  packetLossWeakThreshhold: 20,
  packetLossModerateThreshhold: 10,
};

/** The values from which the practice calls a connection weak or moderate. */
@Injectable({ providedIn: 'root' })
export class SignalStrengthConfigurationService {
  private readonly featureFlagService = inject(TelehealthFeatureFlagService);
  /**
   * Null means not known yet: before the first load and during each later one.
   */
  readonly configuration$ = new BehaviorSubject<SignalStrengthConfiguration | null>(null);

  load(): void {
    this.configuration$.next(null);
    // Waits for both answers, since neither is enough alone. The practice's object is taken whole
    // and never mixed with the defaults.
    zip(
      this.featureFlagService.getSignalStrengthConfiguration(),
      this.featureFlagService.isOn((flags) => flags.signalStrengthConfiguration),
    ).subscribe(([own, isOn]) => {
      this.configuration$.next(own && isOn ? own : defaultSignalStrengthConfiguration);
    });
  }

  read(): Observable<SignalStrengthConfiguration> {
    // After the first load the stored values are used again; only `load` asks anew.
    if (!this.configuration$.value) this.load();
    return this.configuration$.pipe(
      filter((configuration) => configuration !== null),
      take(1),
    );
  }
}
