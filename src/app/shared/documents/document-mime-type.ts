import { endingOfType } from '../files/file-types';

export const DocumentMimeType = { Word: 'application/msword', Pdf: 'application/pdf' } as const;
export type DocumentMimeType = (typeof DocumentMimeType)[keyof typeof DocumentMimeType];

const wordTypes = [
  'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  'application/octet-stream', // how the services send Word files
];

/** The type under which the phone finds a viewer for a downloaded file. */
export function toDocumentMimeType(mimeType: string): string {
  return wordTypes.includes(mimeType) ? DocumentMimeType.Word : mimeType;
}

/** Adds a missing ending: iPhones show no file without one, and documents often have just a title. */
export function withEnding(name: string, mimeType: string): string {
  const ending = wordTypes.includes(mimeType) ? 'docx' : endingOfType(mimeType);
  // an ending begins with a letter, unlike the year in "Visit 12.3.2026"
  const hasEnding = /\.[a-z][a-z\d]{2,3}$/i.test(name);
  return hasEnding || !ending ? name : `${name}.${ending}`;
}
