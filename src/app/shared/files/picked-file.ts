/** A file that a person chose on the phone. */
export interface PickedFile {
  name: string;
  mimeType: string;
  size: number;
  /** Base 64. */
  data: string;
}
