/*
 * Checks that the encoding sent to the transceivers and the parameters reported to the library
 * agree on bitrate and scale for several numbers of pictures.
 */
import { NoOpLogger, type TransceiverController, type VideoStreamIndex } from 'amazon-chime-sdk-js';
import { CustomUplinkBandwidthPolicy } from './custom-uplink-bandwidth-policy';

// The counts 4 and 5, and 8 and 9, lie on both sides of a step. The camera's 540 lines divided by
// 1.5 give 360, and by 2.25 give 240.
it.each([
  [1, 500, 1],
  [4, 500, 1],
  [5, 250, 1.5],
  [8, 250, 1.5],
  [9, 100, 2.25],
])('with %i pictures in a meeting the patient’s takes %i kbps and is %f times smaller', async (count, kbps, scale) => {
  const sent: RTCRtpEncodingParameters[] = [];
  const track = { getSettings: () => ({ width: 960, height: 540 }) };
  const policy = new CustomUplinkBandwidthPolicy('me', new NoOpLogger());
  policy.setTransceiverController({
    hasVideoInput: () => true,
    localVideoTransceiver: () => ({ sender: { track } }),
    setEncodingParameters: (encodings: Map<string, RTCRtpEncodingParameters>) => sent.push(...encodings.values()),
  } as unknown as TransceiverController);
  // Must come before the update below, which uses this count. The policy adds the patient's own
  // picture to count - 1.
  policy.updateIndex({
    numberOfVideoPublishingParticipantsExcludingSelf: () => count - 1,
    numberOfParticipants: () => count,
  } as unknown as VideoStreamIndex);

  await policy.updateTransceiverController();
  expect(sent).toEqual([{ maxBitrate: kbps * 1000, scaleResolutionDownBy: scale }]);
  const chosen = policy.chooseCaptureAndEncodeParameters();
  expect([chosen.captureHeight(), chosen.encodeBitrates()[0], chosen.encodeScaleResolutionDownBy()[0]]).toEqual([
    540,
    kbps,
    scale,
  ]);
  expect(policy.wantsResubscribe()).toBe(false);
});
