/*
 * Turns the meeting library's connection health reports into one of five statuses. Each report
 * passed to `updateFromConnectionHealth` is judged at once, and the result replaces the previous
 * one in `signalStrength$`. That subject holds the latest status, so it can be observed or read
 * directly, and `reset` puts it back to unknown.
 */
import { Injectable } from '@angular/core';
import type { ConnectionHealthData } from 'amazon-chime-sdk-js';
import { BehaviorSubject, type Observable } from 'rxjs';
import type { SignalStrengthConfiguration } from '../../../api/portal/feature-flags';

export interface SignalStrength {
  readonly status: 'unknown' | 'strong' | 'moderate' | 'warning' | 'weak';
}

/** How good the connection of the visit is, by what the meeting library saw in the last seconds. */
@Injectable({ providedIn: 'root' })
export class SignalStrengthMonitoringService {
  readonly signalStrength$ = new BehaviorSubject<SignalStrength>({ status: 'unknown' });
  /** Always empty; only the debugger shows it. */
  readonly signalStrengthConfiguration$ = new BehaviorSubject<Partial<SignalStrengthConfiguration>>({});
  readonly recentDurationMs = 5000;

  init(): Promise<void> {
    this.reset();
    return Promise.resolve();
  }

  reset(): void {
    this.signalStrength$.next({ status: 'unknown' });
  }

  updateFromConnectionHealth(health: ConnectionHealthData): void {
    this.signalStrength$.next({ status: this.read(health) });
  }

  getSignalStrength(): Observable<SignalStrength> {
    return this.signalStrength$.asObservable();
  }

  getCurrentSignalStrength(): SignalStrength {
    return this.signalStrength$.value;
  }

  getSignalStrengthConfiguration(): Observable<Partial<SignalStrengthConfiguration>> {
    return this.signalStrengthConfiguration$.asObservable();
  }

  /** @uncalled */
  getCurrentConfiguration(): Partial<SignalStrengthConfiguration> {
    return this.signalStrengthConfiguration$.value;
  }

  /**
   * Unknown counts as good, so before the first report and after a reset the answer is true.
   */
  isCurrentSignalGood(): boolean {
    const { status } = this.getCurrentSignalStrength();
    return status !== 'warning' && status !== 'weak';
  }

  /**
   * The order decides when several answers hold for the same five seconds. A good signal four
   * seconds ago outranks a weak one two seconds ago, so the status is strong. Packet loss only
   * counts when none of the signal questions applies.
   */
  private read(health: ConnectionHealthData): SignalStrength['status'] {
    if (health.isGoodSignalRecent(this.recentDurationMs)) return 'strong';
    if (health.isWeakSignalRecent(this.recentDurationMs)) return 'weak';
    if (health.isNoSignalRecent(this.recentDurationMs)) return 'unknown';
    return health.isLastPacketLossRecent(this.recentDurationMs) ? 'warning' : 'moderate';
  }
}
