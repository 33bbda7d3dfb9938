/*
 * Draws a debugging table next to each running picture and redraws it with each measurement.
 * `show` matches the meeting's tiles to the measurements by attendee id, and `showVideoStats`
 * builds a fresh table with one column for each stream. The table goes into a container that is
 * found again by its id, so repeated measurements don't add more containers. Unsubscribing from
 * the result ends the updates.
 */
import { Injectable } from '@angular/core';
import { type AudioVideoFacade, type Logger, TargetDisplaySize } from 'amazon-chime-sdk-js';
import type { Observable, Subscription } from 'rxjs';
import type { VideoPreferenceManager } from '../attendees/video-preference-manager';

/** Measurements of the pictures, by attendee, stream and name. */
export type VideoMetrics = Record<string, Record<string, Record<string, number>>>;

/** The rows' labels, by the meeting library's names. */
const upstream = {
  videoUpstreamFrameHeight: 'Frame Height',
  videoUpstreamFrameWidth: 'Frame Width',
  videoUpstreamBitrate: 'Bitrate (bps)',
  videoUpstreamPacketsSent: 'Packets Sent',
  videoUpstreamPacketLossPercent: 'Packet Loss (%)',
  videoUpstreamFramesEncodedPerSecond: 'Frame Rate',
};
/**
 * The order of the entries is the order of the rows, here and in `upstream`.
 */
const downstream = {
  videoDownstreamFrameHeight: 'Frame Height',
  videoDownstreamFrameWidth: 'Frame Width',
  videoDownstreamBitrate: 'Bitrate (bps)',
  videoDownstreamPacketLossPercent: 'Packet Loss (%)',
  videoDownstreamPacketsReceived: 'Packet Received',
  videoDownstreamFramesDecodedPerSecond: 'Frame Rate',
};

/** Shows a table of measurements over each picture, for debugging. */
@Injectable({ providedIn: 'root' })
export class VideoStatsOverlay {
  show(
    logger: Logger,
    audioVideo: Pick<AudioVideoFacade, 'getAllVideoTiles'>,
    metrics$: Observable<VideoMetrics>,
    preferences: Pick<VideoPreferenceManager, 'getAttendeeTargetDisplaySize'>,
  ): Subscription {
    return metrics$.subscribe((metrics) => {
      logger.info(`Showing stats ${JSON.stringify(metrics)}`);
      for (const tile of audioVideo.getAllVideoTiles()) {
        const { boundAttendeeId, boundVideoElement, localTile, paused } = tile.state();
        // The patient's own picture may have no bound element; then the video directly inside
        // `.own` is used. A tile without either is skipped.
        const anchor = boundVideoElement ?? (localTile ? document.querySelector('.own > video') : null);
        if (paused || !boundAttendeeId || !anchor) continue;
        const size = preferences.getAttendeeTargetDisplaySize(boundAttendeeId);
        // Content shares have ids such as `doc#content`, which becomes `doc-content` in the ids of
        // the elements.
        const id = boundAttendeeId.replace('#', '-');
        const streams = Object.values(metrics[boundAttendeeId] ?? {});
        // A numeric enum also maps numbers back to names, so the table shows a word such as
        // "High". Without a preference the cell stays empty.
        const extra = { 'Target Size': size === undefined ? '' : TargetDisplaySize[size] };
        this.showVideoStats(id, anchor, streams, localTile ? 'Upstream' : 'Downstream', extra);
      }
    });
  }

  private showVideoStats(
    id: string,
    anchor: Element,
    streams: Record<string, number>[],
    title: 'Upstream' | 'Downstream',
    extra: Record<string, string>,
  ): void {
    // Without measurements for this attendee the page is left as it is.
    if (streams.length === 0) return;
    const table = document.createElement('table');
    table.id = `stats-table-${id}`;
    table.className = 'stats-table';
    // Two received streams give the headings "Video statistics", "Downstream 1" and "Downstream
    // 2". The rows below go through `streams` in the same order, which keeps values under their
    // heading.
    addRow(table, '', ['Video statistics', ...streams.map((_, at) => `${title} ${String(at + 1)}`)]);
    for (const [metric, label] of Object.entries(title === 'Upstream' ? upstream : downstream))
      addRow(table, `${metric}-${id}`, [label, ...streams.map((stream) => String(stream[metric]))]);
    for (const [name, value] of Object.entries(extra)) addRow(table, `${name}-${id}`, [name, value]);

    const container = document.getElementById(`stats-info-${id}`) ?? createContainer(id);
    container.replaceChildren(table);
    // `after` moves an element that is already on the page, so a reused container follows its
    // picture to a new place.
    anchor.after(container);
  }
}

function createContainer(id: string): HTMLElement {
  const container = document.createElement('div');
  container.id = `stats-info-${id}`;
  container.className = 'stats-info';
  container.title = id;
  // Absolute positioning refers to the nearest positioned ancestor, so the element around the
  // video decides where the table lies.
  container.style.cssText = 'position: absolute; bottom: 0; background: #000a; font-size: small';
  return container;
}

function addRow(table: HTMLTableElement, id: string, cells: readonly string[]): void {
  const row = table.insertRow();
  row.id = id;
  for (const cell of cells) row.insertCell().textContent = cell;
}
