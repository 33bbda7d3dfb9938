import type { TelehealthParticipant } from '../../visits/telehealth-state';

/** Whose picture stands where: the attendee ids of each page. */
export type GalleryPages = readonly (readonly string[])[];

/** Stands for the patient, whose picture comes from the camera, not from the meeting. */
export const selfPreview = 'self-preview';
export const maxItemPerPage = 6;

/**
 * The pages after somebody came or left, or the patient's own picture was hidden or shown. The very last person fills a
 * gap; the patient's picture pushes one person from the first page to the end.
 */
export function arrangePages(
  pages: GalleryPages,
  participants: readonly Pick<TelehealthParticipant, 'attendeeId' | 'isLocal'>[],
  hideSelf: boolean,
): GalleryPages {
  if (participants.length === 0) return pages;
  const others = participants.filter(({ isLocal }) => !isLocal).map(({ attendeeId }) => attendeeId);
  const wanted = hideSelf ? others : [selfPreview, ...others];
  const before = pages.flat();
  const hasSelf = hideSelf || before.includes(selfPreview);
  const tiles = fillGaps(hasSelf ? before : withSelf(before), wanted);
  return intoPages([...tiles, ...wanted.filter((id) => !tiles.includes(id))]);
}

function withSelf(tiles: readonly string[]): string[] {
  const lastOfPage = maxItemPerPage - 1;
  const pushedOff = tiles.slice(lastOfPage, maxItemPerPage);
  return [selfPreview, ...tiles.slice(0, lastOfPage), ...tiles.slice(maxItemPerPage), ...pushedOff];
}

function fillGaps(tiles: readonly string[], wanted: readonly string[]): string[] {
  const isWanted = (id: string) => wanted.includes(id);
  const count = tiles.filter(isWanted).length;
  const movable = tiles.slice(count).filter(isWanted);
  return tiles.slice(0, count).flatMap((id) => (isWanted(id) ? id : (movable.pop() ?? [])));
}

function intoPages(tiles: readonly string[]): GalleryPages {
  const count = Math.ceil(tiles.length / maxItemPerPage);
  return Array.from({ length: count }, (_, page) => tiles.slice(page * maxItemPerPage, (page + 1) * maxItemPerPage));
}
