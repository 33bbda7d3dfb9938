/*
 * Sets the bitrate and size of the patient's outgoing picture by the number of pictures in the
 * meeting. updateIndex stores that number, and maxBandwidthKbps and scaleDownBy derive their
 * values from it. updateTransceiverController applies these to the sender, while
 * chooseCaptureAndEncodeParameters reports them to the library, so both must use the same helpers.
 */
import {
  DefaultVideoCaptureAndEncodeParameter,
  type Logger,
  NScaleVideoUplinkBandwidthPolicy,
  type TransceiverController,
  type VideoStreamIndex,
} from 'amazon-chime-sdk-js';
import {
  bitrateKbpsForSourceCount,
  defaultMeetingConfiguration,
  videoHeightForSourceCount,
} from '../../visits/meeting-configuration';

/** Sends the patient's picture smaller when more people send theirs. The camera keeps its size, and needn't restart. */
export class CustomUplinkBandwidthPolicy extends NScaleVideoUplinkBandwidthPolicy {
  private readonly quality = defaultMeetingConfiguration().defaultIdealVideoQuality;
  private sourceCount = 0;
  /**
   * Undefined until the library sets it, and again if it is set to undefined.
   */
  private transceivers: TransceiverController | undefined;

  constructor(
    private readonly localAttendeeId: string,
    private readonly policyLogger: Logger,
  ) {
    super(localAttendeeId, true, policyLogger);
  }

  override setTransceiverController(transceivers: TransceiverController | undefined): void {
    this.transceivers = transceivers;
    super.setTransceiverController(transceivers);
  }

  /** Counts the pictures as the library does: the library's own count is private. */
  override updateIndex(index: VideoStreamIndex): void {
    // Without a transceiver controller the patient counts as sending: three others then make 4
    // pictures.
    const isSending = this.transceivers?.hasVideoInput() ?? true;
    this.sourceCount =
      index.numberOfVideoPublishingParticipantsExcludingSelf(this.localAttendeeId) + (isSending ? 1 : 0);
    super.updateIndex(index);
  }

  override maxBandwidthKbps(): number {
    return bitrateKbpsForSourceCount(this.sourceCount);
  }

  /**
   * With exact values the browser refuses a camera mode that differs, instead of choosing a near
   * one.
   */
  override chooseMediaTrackConstraints(): MediaTrackConstraints {
    const { width, height, frameRate } = this.quality;
    return { width: { exact: width }, height: { exact: height }, frameRate: { exact: frameRate } };
  }

  override chooseCaptureAndEncodeParameters(): DefaultVideoCaptureAndEncodeParameter {
    super.chooseCaptureAndEncodeParameters(); // tells the library that its new parameters are in use
    const { width, height, frameRate } = this.quality;
    return new DefaultVideoCaptureAndEncodeParameter(
      width,
      height,
      frameRate,
      this.maxBandwidthKbps(),
      false,
      this.scaleDownBy(this.cameraSettings()),
    );
  }

  override async updateTransceiverController(): Promise<void> {
    const settings = this.cameraSettings();
    // Without a camera track there is nothing to encode.
    if (!settings) return;
    const { encodingMapKey } = NScaleVideoUplinkBandwidthPolicy;
    // maxBitrate is in bits per second: 250 kbps become 250000.
    const encoding = {
      scaleResolutionDownBy: this.scaleDownBy(settings),
      maxBitrate: this.maxBandwidthKbps() * 1000,
    };
    // A promise, though its type doesn't say so.
    const done: unknown = this.transceivers?.setEncodingParameters(new Map([[encodingMapKey, encoding]]));
    // A rejection is only logged, so the caller's await still succeeds.
    try {
      await done;
    } catch (error) {
      this.policyLogger.warn(`Failed to set encoding parameters: ${String(error)}`);
    }
  }

  private cameraSettings(): MediaTrackSettings | undefined {
    const transceiver = this.transceivers?.localVideoTransceiver() as RTCRtpTransceiver | null | undefined;
    return transceiver?.sender.track?.getSettings();
  }

  private scaleDownBy({ width, height }: MediaTrackSettings = {}): number {
    if (!width || !height) return 1;
    // The shorter side counts, so 960 x 540 and 540 x 960 both give 540 / 360 = 1.5. The lower
    // limit of 1 keeps a small camera picture from being enlarged: 240 / 360 becomes 1.
    return Math.max(Math.min(width, height) / videoHeightForSourceCount(this.sourceCount), 1);
  }
}
