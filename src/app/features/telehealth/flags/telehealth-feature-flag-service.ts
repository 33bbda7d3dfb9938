/*
 * Answers questions about the practice's telehealth flags, all from one document that the base
 * class FlagDocument reads. The get methods return a flag's settings with a fallback if it is
 * missing, and the has methods reduce a flag to on or off for the current client. Callers inject
 * the abstract class and receive the mobile one, which supplies the document and the client's
 * number. The forwardRef is needed because that class is declared further down.
 */
import { forwardRef, inject, Injectable } from '@angular/core';
import { map, type Observable, of, switchMap } from 'rxjs';
import type {
  FeatureToggle,
  SignalStrengthConfiguration,
  TelehealthFeatureFlag,
  WaitingRoomConfiguration,
} from '../../../api/portal/feature-flags';
import { PortalFeatureFlagsApi } from '../../../api/portal/portal-feature-flags-api';
import { defaultFeatureFlag } from '../../../core/session/feature-toggles';
import { FlagDocument } from '../../../core/session/flag-document';
import { UserContextService } from '../../../core/session/user-context-service';

/** Which functions of visits the practice has switched on. All are off if this can't be loaded. */
@Injectable({ providedIn: 'root', useExisting: forwardRef(() => MobileTelehealthFeatureFlagService) })
export abstract class TelehealthFeatureFlagService extends FlagDocument<TelehealthFeatureFlag> {
  /**
   * Null if the document lacks the flag, unlike the other getters, which fall back to a default
   * toggle.
   */
  getSignalStrengthConfiguration(): Observable<(FeatureToggle & SignalStrengthConfiguration) | null> {
    return this.read().pipe(map((flags) => flags.signalStrengthConfiguration ?? null));
  }

  /** @uncalled */
  getUsePatientFeedback(): Observable<FeatureToggle> {
    return this.read().pipe(map((flags) => flags.usePatientFeedback ?? defaultFeatureFlag));
  }

  /**
   * Partial because the default toggle has none of the waiting room's settings, so callers must
   * cope with missing ones. This doesn't tell whether the flag is on: hasDurationConfiguration
   * does.
   */
  getDurationConfiguration(): Observable<FeatureToggle & Partial<WaitingRoomConfiguration>> {
    return this.read().pipe(map((flags) => flags.waitingRoomConfiguration ?? defaultFeatureFlag));
  }

  /** @uncalled */
  getUseVp9(): Observable<FeatureToggle> {
    return this.read().pipe(map((flags) => flags.useVP9 ?? defaultFeatureFlag));
  }

  /** The phone models on which the button isn't shown, in lower case. */
  getAudioButtonHideForDeviceModels(): Observable<string[]> {
    // The entries are treated as unknown, since the document may hold anything: the check for text
    // has to come before trim, which would throw on a number or null. Blank entries are dropped
    // after trimming. Without the flag or its list the result is empty.
    return this.read().pipe(
      map(({ enableAudioButton }) => (enableAudioButton?.hideForDeviceModels ?? []) as unknown[]),
      map((models) => models.filter((model) => typeof model === 'string')),
      map((models) => models.map((model) => model.trim().toLowerCase()).filter((model) => model)),
    );
  }

  hasUsePatientFeedback(): Observable<boolean> {
    return this.isOn((flags) => flags.usePatientFeedback);
  }

  hasDurationConfiguration(): Observable<boolean> {
    return this.isOn((flags) => flags.waitingRoomConfiguration);
  }

  hasUseVP9(): Observable<boolean> {
    return this.isOn((flags) => flags.useVP9);
  }

  hasUseNoiseSuppression(): Observable<boolean> {
    return this.isOn((flags) => flags.useNoiseSuppression);
  }

  hasEnableEchoReduction(): Observable<boolean> {
    return this.isOn((flags) => flags.enableEchoReduction);
  }

  hasEnableRunInBackground(): Observable<boolean> {
    return this.isOn((flags) => flags.enableRunInBackground);
  }

  hasEnableChatButtonRelocation(): Observable<boolean> {
    return this.isOn((flags) => flags.enableChatButtonRelocation);
  }

  /** Only if the chat button has been moved: the audio button takes its place. */
  hasEnableAudioButton(): Observable<boolean> {
    // If the chat button hasn't been moved, the answer is false and the audio button's own flag
    // isn't even read.
    return this.hasEnableChatButtonRelocation().pipe(
      switchMap((hasPlace) => (hasPlace ? this.isOn((flags) => flags.enableAudioButton) : of(false))),
    );
  }

  hasEnableCheckProviderTelehealthPermission(): Observable<boolean> {
    return this.isOn((flags) => flags.enableCheckProviderTelehealthPermission);
  }
}

/** Loads the practice's flags from the patient portal. */
@Injectable({ providedIn: 'root' })
export class MobileTelehealthFeatureFlagService extends TelehealthFeatureFlagService {
  private readonly api = inject(PortalFeatureFlagsApi);
  private readonly userContext = inject(UserContextService);

  protected override fetch(): Observable<TelehealthFeatureFlag> {
    return this.api.getTelehealthFeatureFlag();
  }

  /**
   * The number that a flag's clientRids are compared with.
   */
  protected override getClientId(): Observable<number> {
    return this.userContext.clientId$;
  }
}
