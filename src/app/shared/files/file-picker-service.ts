import { Injectable } from '@angular/core';
import type { FilePickerPlugin, PickedFile as PluginFile } from '@capawesome/capacitor-file-picker';
import { nativePort } from '../../base/native/native-port';
import { mimeTypeOfName } from './file-types';
import type { PickedFile } from './picked-file';
import { readAsBase64 } from './read-as-base64';

type Picker = Pick<FilePickerPlugin, 'pickFiles' | 'pickImages'>;

const canceled = 'pickFiles canceled.';

const withData = async (file: PluginFile): Promise<PluginFile> => ({
  ...file,
  data: await readAsBase64(file.blob ?? new Blob()),
});

const browserPicker: Picker = {
  pickFiles: async (options) => {
    const { FilePickerWeb } = await import('@capawesome/capacitor-file-picker/dist/esm/web');
    // Without a tap in the last seconds the browser doesn't open its chooser, and never says so.
    const { userActivation } = navigator as Partial<Navigator>;
    if (userActivation?.isActive === false) throw new Error('The browser opens files only after a tap');
    const { files } = await new FilePickerWeb().pickFiles({ ...options, readData: false });
    for (const { webPath } of files) if (webPath) URL.revokeObjectURL(webPath);
    return { files: await Promise.all(files.map(withData)) };
  },
  // Most browsers don't count the pictures of iPhones among the images.
  pickImages: (options) => browserPicker.pickFiles({ ...options, types: ['image/*', '.heic', '.heif'] }),
};

/** Lets a person choose one file, which comes with its content. The answer is nothing when they choose none. */
@Injectable({ providedIn: 'root' })
export class FilePickerService {
  private readonly picker = nativePort('FilePicker', browserPicker);

  /** From the phone's files; without types, any. */
  pickFile(types: readonly string[] = []): Promise<PickedFile | undefined> {
    return firstOf(this.picker.pickFiles({ types: [...types], limit: 1, readData: true }));
  }

  /** From the phone's photos. iPhones hand them over as JPEG. */
  pickPhoto(): Promise<PickedFile | undefined> {
    return firstOf(this.picker.pickImages({ limit: 1, readData: true, skipTranscoding: false }));
  }
}

async function firstOf(picking: Promise<{ files: PluginFile[] }>): Promise<PickedFile | undefined> {
  try {
    const [file] = (await picking).files;
    if (!file) return undefined;
    const { name, size, data = '' } = file;
    return { name, size, data, mimeType: file.mimeType || mimeTypeOfName(name) };
  } catch (failure) {
    if ((failure as Error).message === canceled) return undefined;
    throw failure;
  }
}
