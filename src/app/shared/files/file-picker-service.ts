import { Injectable } from '@angular/core';
import type { FilePickerPlugin, PickedFile as PluginFile } from '@capawesome/capacitor-file-picker';
import { nativePort } from '../../base/native/native-port';
import { imageMimeTypes, mimeTypeOfName } from './file-types';
import type { ChosenFile } from './picked-file';
import { readAsBase64 } from './read-as-base64';

type Picker = Pick<FilePickerPlugin, 'pickFiles' | 'pickImages'>;

const canceled = 'pickFiles canceled.';

const browserPicker: Picker = {
  pickFiles: async (options) => {
    const { FilePickerWeb } = await import('@capawesome/capacitor-file-picker/dist/esm/web');
    // Fails if the last tap is too long ago: the browser would silently open nothing.
    const { userActivation } = navigator as Partial<Navigator>;
    if (userActivation?.isActive === false) throw new Error('The browser opens files only after a tap');
    const result = await new FilePickerWeb().pickFiles(options);
    for (const { webPath } of result.files) if (webPath) URL.revokeObjectURL(webPath);
    return result;
  },
  // Adds the types of iPhone photos, which most browsers don't count among the images.
  pickImages: (options) => browserPicker.pickFiles({ ...options, types: ['image/*', '.heic', '.heif'] }),
};

/** Lets the patient choose one file. */
@Injectable({ providedIn: 'root' })
export class FilePickerService {
  private readonly picker = nativePort('FilePicker', browserPicker);

  /** Offers the phone's files: those of the given types, or all. */
  pickFile(types: readonly string[] = []): Promise<ChosenFile | undefined> {
    return firstOf(this.picker.pickFiles({ types: [...types], limit: 1 }));
  }

  /** Photos of iPhones arrive as JPEG. */
  pickPhoto(): Promise<ChosenFile | undefined> {
    return firstOf(this.picker.pickImages({ limit: 1, skipTranscoding: false }));
  }
}

async function firstOf(picking: Promise<{ files: PluginFile[] }>): Promise<ChosenFile | undefined> {
  try {
    const [file] = (await picking).files;
    return file && (await toChosenFile(file));
  } catch (failure) {
    if ((failure as Error).message === canceled) return undefined;
    throw failure;
  }
}

async function toChosenFile(file: PluginFile): Promise<ChosenFile> {
  const { name } = file;
  const size = file.size || (await contentOf(file)).size; // Android doesn't know the size of every file
  const known = { name, size, mimeType: typeOf(file) };
  return { ...known, read: async () => ({ ...known, data: await readAsBase64(await contentOf(file)) }) };
}

/** The file's MIME type: "image/jpeg" also for the "image/jpg" of some Android apps. */
function typeOf({ name, mimeType }: PluginFile): string {
  return mimeType === imageMimeTypes.jpg ? imageMimeTypes.jpeg : mimeType || mimeTypeOfName(name);
}

/** Fails for files that the phone lists but can't fetch from the cloud. */
async function contentOf({ blob, webPath = '' }: PluginFile): Promise<Blob> {
  if (blob) return blob;
  const answer = await fetch(webPath).catch(() => null);
  if (!answer?.ok) throw new Error('app.FILE_UNREADABLE');
  return answer.blob();
}
