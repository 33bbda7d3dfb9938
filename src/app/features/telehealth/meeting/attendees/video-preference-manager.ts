import {
  type Logger,
  TargetDisplaySize,
  VideoPreference,
  VideoPreferences,
  type VideoPriorityBasedPolicy,
  type VideoSource,
} from 'amazon-chime-sdk-js';
import { isContentAttendee } from '../../visits/attendee-identity';
import { roundUpToMultiple, sizeLadder, videoPriority } from '../../visits/meeting-configuration';

const numberOfMinimumAttendee = 4;
const maxTargetDisplaySize = TargetDisplaySize.High;
const defaultVideoTilePriority = videoPriority.medium;

/** Decides for one meeting whose pictures this phone receives, and how large. */
export class VideoPreferenceManager {
  /** How many people the layout shows. The pictures' sizes don't depend on it. */
  layoutSize = 2;
  private readonly preferences = new Map<string, VideoPreference>();
  private videoSources: readonly VideoSource[] = [];
  private visibleAttendees: readonly string[] = [];
  private onlyShowVisibleAttendees = false;
  private lastBitRateKbps = 0;
  private lastVideoPreferences: VideoPreferences | null = null;
  private updatingVideoPreference = false;

  constructor(
    private readonly logger: Pick<Logger, 'info'>,
    private readonly downlinkPolicy: Pick<VideoPriorityBasedPolicy, 'chooseRemoteVideoSources'> | null,
  ) {}

  /** Receives these people's pictures and no others, except what somebody shares. */
  showOnly(layoutSize: number, attendeeIds: readonly string[]): void {
    this.setLayoutSize(layoutSize).showVisibleAttendees(attendeeIds).ensureOptimalPreferences();
  }

  setLayoutSize(size?: number): this {
    return this.runOnce(() => {
      this.layoutSize = size ?? this.layoutSize;
      this.calculateOptimizedSize();
    });
  }

  setVideoSource(sources: readonly VideoSource[]): this {
    return this.runOnce(() => {
      this.logger.info(`Available remote video sources changed: ${JSON.stringify(sources)}`);
      this.videoSources = sources;
      this.calculateOptimizedSize();
    });
  }

  showVisibleAttendees(attendeeIds: readonly string[]): this {
    return this.runOnce(() => {
      this.visibleAttendees = attendeeIds;
      this.onlyShowVisibleAttendees = true;
    });
  }

  showAllAttendees(): this {
    return this.runOnce(() => {
      this.onlyShowVisibleAttendees = false;
    });
  }

  ensureOptimalPreferences(): void {
    this.runOnce(() => {
      this.calculateOptimizedSize();
      this.updateDownlinkPreference();
    });
  }

  adjustPreferenceOnBandwidthUpdate(bitsPerSecond?: number): void {
    this.runOnce(() => {
      this.lastBitRateKbps = (bitsPerSecond ?? 0) / 1000;
      if (this.videoSources.length === 0) {
        this.logger.info('No video sources to adjust: []');
        return;
      }
      this.calculateOptimizedSize();
      this.updateDownlinkPreference();
    });
  }

  /** Only one person at a time has another priority than the default. @uncalled */
  setAttendeePriority(attendeeId: string, priority: number): void {
    this.runOnce(() => {
      this.preferenceOf(attendeeId).priority = priority;
      if (priority !== defaultVideoTilePriority) {
        for (const other of this.preferences.values())
          if (other.attendeeId !== attendeeId && !isContentAttendee(other.attendeeId))
            other.priority = defaultVideoTilePriority;
      }
      this.updateDownlinkPreference();
    });
  }

  getAttendeeTargetDisplaySize(attendeeId: string): TargetDisplaySize | undefined {
    return this.preferences.get(attendeeId)?.targetSize;
  }

  /** Runs a change, or drops it while another one runs: the meeting library may call back in the middle of one. */
  private runOnce(body: () => void): this {
    if (this.updatingVideoPreference) return this;
    this.updatingVideoPreference = true;
    try {
      body();
    } finally {
      this.updatingVideoPreference = false;
    }
    return this;
  }

  private calculateOptimizedSize(): void {
    const count = this.videoSources.length;
    if (count === 0) return;
    const attendeeIds = this.videoSources.map(({ attendee }) => attendee.attendeeId);
    const budgetKbps = this.lastBitRateKbps / roundUpToMultiple(count, numberOfMinimumAttendee);
    const affordable = sizeLadder.findIndex(({ minimumBitrateKbps }) => minimumBitrateKbps > budgetKbps);
    const largest = affordable < 0 ? TargetDisplaySize.Maximum : affordable;
    const size = Math.min(
      attendeeIds.some(isContentAttendee) ? Math.max(largest - 1, 0) : largest,
      maxTargetDisplaySize,
    );
    this.logger.info(
      `${String(size)} is selected to set as there are ${String(this.lastBitRateKbps / count)} Kbps available for each. There are ${String(count)} videos in total.`,
    );
    for (const attendeeId of attendeeIds)
      this.preferenceOf(attendeeId).targetSize = displaySize(isContentAttendee(attendeeId) ? size + 1 : size);
  }

  private updateDownlinkPreference(): void {
    if (!this.downlinkPolicy) {
      this.logger.info('downlink policy is not available');
      return;
    }
    if (this.preferences.size === 0) {
      this.logger.info('No video preferences set yet, not updating');
      return;
    }
    const wanted = VideoPreferences.prepare();
    // Copies, since ours go on changing: the library compares them with the next ones.
    for (const preference of this.preferences.values())
      if (this.isWanted(preference.attendeeId)) wanted.add(preference.clone());
    const preferences = wanted.build();
    const hasChanged = !this.lastVideoPreferences?.equals(preferences);
    this.logger.info(`Update video preference (change = ${String(hasChanged)})`);
    this.downlinkPolicy.chooseRemoteVideoSources(preferences);
    this.lastVideoPreferences = preferences;
  }

  private isWanted(attendeeId: string): boolean {
    return (
      !this.onlyShowVisibleAttendees || isContentAttendee(attendeeId) || this.visibleAttendees.includes(attendeeId)
    );
  }

  private preferenceOf(attendeeId: string): VideoPreference {
    const known = this.preferences.get(attendeeId);
    if (known) return known;
    const priority = isContentAttendee(attendeeId) ? videoPriority.high : defaultVideoTilePriority;
    const preference = new VideoPreference(attendeeId, priority);
    this.preferences.set(attendeeId, preference);
    return preference;
  }
}

function displaySize(number: number): TargetDisplaySize {
  return [TargetDisplaySize.Low, TargetDisplaySize.Medium][number] ?? maxTargetDisplaySize;
}
