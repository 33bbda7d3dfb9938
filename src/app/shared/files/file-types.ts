/** MIME types of pictures, by file ending. */
export const imageMimeTypes = {
  png: 'image/png',
  jpg: 'image/jpg', // what some Android apps call a JPEG: without it, the phone wouldn't offer their files
  jpeg: 'image/jpeg',
  heic: 'image/heic',
  heif: 'image/heif',
} as const;

const mimeTypes: Readonly<Record<string, string>> = {
  ...imageMimeTypes,
  jpg: imageMimeTypes.jpeg,
  pdf: 'application/pdf',
  doc: 'application/msword',
  docx: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  txt: 'text/plain',
};

/** Tells the type of a file that comes without one, as iPhone photos do in most browsers. */
export function mimeTypeOfName(name: string): string {
  return mimeTypes[name.slice(name.lastIndexOf('.') + 1).toLowerCase()] ?? '';
}

export function endingOfType(mimeType: string): string | undefined {
  return Object.keys(mimeTypes).find((ending) => mimeTypes[ending] === mimeType);
}
