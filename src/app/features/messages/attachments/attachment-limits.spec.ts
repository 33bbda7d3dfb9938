import type { PickedFile } from '../../../shared/files/picked-file';
import type { AttachmentEntry } from './attachment-entry';
import { validateAttachFile } from './attachment-limits';

const megabyte = 1024 * 1024;
const pdf = (size: number): PickedFile => ({ name: 'a.pdf', mimeType: 'application/pdf', size, data: '' });
const picture = (mimeType: string): PickedFile => ({ ...pdf(1), mimeType });
const old: AttachmentEntry = { id: 'old', fileName: 'a.pdf', fileSize: 4 * megabyte, fileMimeType: 'application/pdf' };
const added = (addedBytes: number): AttachmentEntry => ({ ...old, addedBytes });
const several = (count: number, file: AttachmentEntry) => Array.from({ length: count }, () => file);

it.each([
  ['a small PDF', pdf(1), [], ''],
  ['a kind that nobody can read', picture('image/svg+xml'), [], 'FILE_NOT_SUPPORTED'],
  ['a type in capitals', picture('IMAGE/PNG'), [], 'FILE_NOT_SUPPORTED'],
  ['a picture of an iPhone', picture('image/heic'), [], 'FILE_NOT_SUPPORTED'],
  ['an empty file', pdf(0), [], 'FILE_EMPTY'],
  ['just below 5 MB', pdf(5 * megabyte - 1), [], ''],
  ['5 MB', pdf(5 * megabyte), [], 'FILE_SIZE_TOO_LARGE'],
  ['25 MB in all', pdf(megabyte), several(6, added(4 * megabyte)), ''],
  ['a byte more', pdf(megabyte + 1), several(6, added(4 * megabyte)), 'MAX_TOTAL_FILE_SIZE'],
  ['room made by a removal', pdf(megabyte + 1), several(6, { ...added(4 * megabyte), willDelete: true }), ''],
  ['beside files of earlier days', pdf(megabyte), several(9, old), ''],
  ['an unknown size', pdf(NaN), [], 'MAX_TOTAL_FILE_SIZE'],
  ['the eleventh', pdf(1), [...several(9, old), { ...old, willDelete: true }], 'MAX_TOTAL_FILE'],
  ['the eleventh, and too large', pdf(5 * megabyte), several(10, old), 'FILE_SIZE_TOO_LARGE'],
])('takes a file or says why not: %s', (_, file, files, refusal) => {
  expect(validateAttachFile(file, files, false)?.text ?? '').toBe(refusal && `app.${refusal}`);
});

it('takes pictures of iPhones where the practice does', () => {
  expect(validateAttachFile(picture('image/heic'), [], true)).toBeUndefined();
  expect(validateAttachFile(picture('image/svg+xml'), [], true)?.text).toBe('app.FILE_NOT_SUPPORTED_WITH_HIEC');
});
