import type { PickedFile } from '../../../shared/files/picked-file';
import type { AttachmentEntry } from './attachment-entry';

export const SUPPORTED_ATTACHMENT_TYPES: readonly string[] = [
  'image/png',
  'application/pdf',
  'image/jpeg',
  'application/msword',
  'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  'text/plain',
];
export const SUPPORTED_ATTACHMENT_TYPES_WITH_HEIC: readonly string[] = [
  ...SUPPORTED_ATTACHMENT_TYPES,
  'image/heic',
  'image/heif',
];

const megabyte = 1024 * 1024;
/** A file of exactly this size is refused, too. */
const maxAcceptedFileSizeInByte = 5 * megabyte;
const maxTotalFileBytes = 25 * megabyte;
const maxFiles = 10;

export interface Refusal {
  /** A key of the dictionary. */
  readonly text: string;
  readonly values?: Readonly<Record<string, unknown>>;
}

/** Why a file can't be attached; undefined if it can. */
export function validateAttachFile(
  { mimeType, size }: Pick<PickedFile, 'mimeType' | 'size'>,
  files: readonly AttachmentEntry[],
  takesHeic: boolean,
): Refusal | undefined {
  const types = takesHeic ? SUPPORTED_ATTACHMENT_TYPES_WITH_HEIC : SUPPORTED_ATTACHMENT_TYPES;
  if (!types.includes(mimeType)) {
    return { text: takesHeic ? 'app.FILE_NOT_SUPPORTED_WITH_HIEC' : 'app.FILE_NOT_SUPPORTED' };
  }
  if (size === 0) return { text: 'app.FILE_EMPTY' };
  if (size >= maxAcceptedFileSizeInByte) {
    return { text: 'app.FILE_SIZE_TOO_LARGE', values: { size: String(maxAcceptedFileSizeInByte / megabyte) } };
  }
  const total = files.reduce((sum, { addedBytes = 0, willDelete }) => sum + (willDelete ? 0 : addedBytes), size);
  // Also true when `total` is NaN, since a phone may not know a file's size.
  if (!(total <= maxTotalFileBytes)) {
    return { text: 'app.MAX_TOTAL_FILE_SIZE', values: { size: maxTotalFileBytes / megabyte } };
  }
  if (files.length >= maxFiles) return { text: 'app.MAX_TOTAL_FILE', values: { total: maxFiles } };
  return undefined;
}
