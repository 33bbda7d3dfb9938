export interface PickedFile {
  name: string;
  mimeType: string;
  size: number;
  /** Base 64. */
  data: string;
}

/** A file that isn't read yet: a phone stops an app that loads a whole film into its memory. */
export interface ChosenFile extends Omit<PickedFile, 'data'> {
  readonly read: () => Promise<PickedFile>;
}
