import type { AppLogger } from '../../../core/logging/app-logger';

/** Shown until the video starts, where some browsers would show a play button. */
const transparentPixel = 'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7';

/** Finds the video element of this id inside the host, or creates it. */
export function getOrCreateVideoElement(host: Element | null | undefined, id: string): HTMLVideoElement | undefined {
  const name = `video-id--${id}`;
  const existing = [...(host?.getElementsByClassName(name) ?? [])].find((one) => one instanceof HTMLVideoElement);
  if (existing || !host) return existing;
  const video = document.createElement('video');
  video.setAttribute('muted', 'true');
  video.className = name;
  video.poster = transparentPixel;
  host.append(video);
  return video;
}

export async function playVideoElement(video: HTMLVideoElement, logger?: Pick<AppLogger, 'warn'>): Promise<void> {
  if (!video.paused && !video.ended) return;
  try {
    await video.play();
  } catch (error) {
    logger?.warn('Failed to play video element', error);
  }
}
