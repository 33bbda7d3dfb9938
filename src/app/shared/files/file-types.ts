/** Pictures by the ending of their name. */
export const imageMimeTypes = {
  png: 'image/png',
  jpg: 'image/jpg', // so some Android apps call it, and a phone offers only files of the types it is asked for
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

/** For files that come without a type, as pictures of iPhones do in most browsers. */
export function mimeTypeOfName(name: string): string {
  return mimeTypes[name.slice(name.lastIndexOf('.') + 1).toLowerCase()] ?? '';
}

/** How the names of such files end; nothing for a type that isn't known here. */
export function endingOfType(mimeType: string): string | undefined {
  return Object.keys(mimeTypes).find((ending) => mimeTypes[ending] === mimeType);
}
