/*
 * Builds the library's configuration for one attendee by laying the app's defaults over it and
 * then setting the bandwidth policies for both directions. The downlink policy is also returned on
 * its own, because the caller hands the same object to the `VideoPreferenceManager`.
 */
import {
  type Logger,
  MeetingSessionConfiguration,
  ServerSideNetworkAdaption,
  type TargetDisplaySize,
  VideoPreference,
  VideoPriorityBasedPolicy,
  VideoPriorityBasedPolicyConfig,
} from 'amazon-chime-sdk-js';
import type { MeetingRoom } from '../../../../api/telehealth/join';
import { defaultMeetingConfiguration, sizeLadder } from '../../visits/meeting-configuration';
import { CustomUplinkBandwidthPolicy } from './custom-uplink-bandwidth-policy';

// Replaces the library's bitrates for pictures of each size, in all meetings.
VideoPreference.prototype.targetSizeToBitrateKbps = (size: TargetDisplaySize) => sizeLadder[size].minimumBitrateKbps;

export function createSessionConfiguration({ meeting, attendee }: MeetingRoom, logger: Logger) {
  const configuration = new MeetingSessionConfiguration(meeting, attendee);
  // Taken out and merged separately: assigning it with the rest would replace the library's whole
  // health policy object and lose the values that the app doesn't set.
  const { connectionHealthPolicyConfiguration, ...ours } = defaultMeetingConfiguration();
  Object.assign(configuration, ours);
  Object.assign(configuration.connectionHealthPolicyConfiguration, connectionHealthPolicyConfiguration);

  const downlinkPolicy = createDownlinkPolicy(logger);
  configuration.videoDownlinkBandwidthPolicy = downlinkPolicy;
  // With VP9 switched on, `VideoCodecManager` later puts another instance in its place.
  configuration.videoUplinkBandwidthPolicy = new CustomUplinkBandwidthPolicy(attendee.attendeeId, logger);
  return { configuration, downlinkPolicy };
}

function createDownlinkPolicy(logger: Logger): VideoPriorityBasedPolicy {
  const network = VideoPriorityBasedPolicyConfig.StableNetworkPreset;
  network.serverSideNetworkAdaption = ServerSideNetworkAdaption.BandwidthProbingAndRemoteVideoQualityAdaption;
  return new VideoPriorityBasedPolicy(logger, network);
}
