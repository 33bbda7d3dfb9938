/** A feature that is on for everybody or for some practices. */
export interface FeatureToggle {
  enableForEveryone: boolean;
  /** Client ids of the practices that have it. */
  clientRids: number[] | null;
}

export interface PatientPortalFeatureFlag {
  useInAppReview?: FeatureToggle | null;
  useNewInsurancePhotosSaveLogic?: FeatureToggle | null;
  enableForConfidentialCommsPrefRemoval?: FeatureToggle | null;
  enableSecureMessagingHeicHeifSupport?: FeatureToggle | null;
}

export interface TelehealthFeatureFlag {
  usePatientFeedback?: FeatureToggle | null;
  waitingRoomConfiguration?: (FeatureToggle & WaitingRoomConfiguration) | null;
  useVP9?: FeatureToggle | null;
  useNoiseSuppression?: FeatureToggle | null;
  enableEchoReduction?: FeatureToggle | null;
  enableRunInBackground?: FeatureToggle | null;
  enableChatButtonRelocation?: FeatureToggle | null;
  enableAudioButton?: (FeatureToggle & { hideForDeviceModels?: string[] | null }) | null;
  enableCheckProviderTelehealthPermission?: FeatureToggle | null;
  signalStrengthConfiguration?: (FeatureToggle & SignalStrengthConfiguration) | null;
}

export interface WaitingRoomConfiguration {
  preSessionWaitingRoomDurationInMinutes: number;
  minimumDurationInMinutes: number;
}

/**
 * From which response time (ms) and packet loss (%) a connection is moderate or weak. The service misspells the names.
 */
export interface SignalStrengthConfiguration {
  rttWeakThreshhold: number;
  rttModerateThreshhold: number;
  packetLossWeakThreshhold: number;
  packetLossModerateThreshhold: number;
}

export interface SchedulerCacheFeatureFlag {
  useSchedulerCache?: FeatureToggle | null;
}

export interface ShareDocumentsFeatureFlag {
  useSharePatientChartDocuments?: FeatureToggle | null;
}

export interface PRCopayFeatureFlag {
  autoCopay?: FeatureToggle | null;
}
