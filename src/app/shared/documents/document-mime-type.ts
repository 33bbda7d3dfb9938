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
