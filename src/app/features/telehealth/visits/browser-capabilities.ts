/*
 * Reduces what the page and the meeting library can do for audio and video to a flat record of
 * booleans, by probing the browser's globals and asking the given `browser`.
 */
import type { DefaultBrowserBehavior } from 'amazon-chime-sdk-js';

/** For the log. */
export async function getBrowserCapabilities(browser: DefaultBrowserBehavior) {
  // Undefined on pages without HTTPS, whatever the types say.
  const mediaDevices = navigator.mediaDevices as Partial<MediaDevices> | undefined;
  // Nothing is partial here: if the codec query rejects, the whole promise does, and the caller
  // gets none of the other values.
  return {
    mediaDevices: !!mediaDevices,
    getUserMedia: !!mediaDevices?.getUserMedia,
    enumerateDevices: !!mediaDevices?.enumerateDevices,
    getSupportedConstraints: !!mediaDevices?.getSupportedConstraints,
    RTCPeerConnection: 'RTCPeerConnection' in window,
    RTCIceCandidate: 'RTCIceCandidate' in window,
    RTCSessionDescription: 'RTCSessionDescription' in window,
    hasChromiumWebRTC: browser.hasChromiumWebRTC(),
    isSimulcastSupported: browser.isSimulcastSupported(),
    supportsScalableVideoCoding: browser.supportsScalableVideoCoding(),
    vp9CodecSupported: (await browser.supportedVideoCodecs()).includes('VP9'),
  };
}
