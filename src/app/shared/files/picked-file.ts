/** A file that a person chose on the phone. */
export interface PickedFile {
  name: string;
  mimeType: string;
  size: number;
  /** Base 64. */
  data: string;
}

/** One that isn't read yet: a phone stops an app that takes a whole film into its memory. */
export interface ChosenFile extends Omit<PickedFile, 'data'> {
  readonly read: () => Promise<PickedFile>;
}
