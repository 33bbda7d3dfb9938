import { Injectable } from '@angular/core';
import type { Directory } from '@capacitor/filesystem';
import { nativePort } from '../../base/native/native-port';
import { readBlobAsDataUrl } from './read-blob-as-data-url';

export interface FileOptions {
  readonly path: string;
  readonly directory: `${Directory}`;
}

/** What the app uses of the phone's file plugin. */
interface Files {
  stat(options: FileOptions): Promise<unknown>;
  deleteFile(options: FileOptions): Promise<void>;
  writeFile(options: FileOptions & { data: string; recursive: boolean }): Promise<{ uri: string }>;
}

/** Writes nothing: in a browser the patient couldn't open the file, but others might find it. */
const browserFiles: Files = {
  stat: () => Promise.reject(new Error('No files in a browser')),
  deleteFile: () => Promise.resolve(),
  writeFile: ({ path }) => Promise.resolve({ uri: path }),
};

@Injectable({ providedIn: 'root' })
export class FileWriterService {
  private readonly files = nativePort('Filesystem', browserFiles);

  fileExists(options: FileOptions): Promise<boolean> {
    return this.files.stat(options).then(
      () => true,
      () => false,
    );
  }

  /** Takes base 64, bare or as a data URL, and returns the address of the written file. */
  async writeFile(data: string, options: FileOptions, replace: boolean): Promise<string> {
    if (replace && (await this.fileExists(options))) await this.files.deleteFile(options);
    const content = data.slice(data.indexOf(',') + 1);
    const { uri } = await this.files.writeFile({ ...options, data: content, recursive: true });
    return uri.replace(/\/$/, '');
  }

  async writeFileWithBlob(blob: Blob, options: FileOptions, replace: boolean): Promise<string> {
    return this.writeFile(await readBlobAsDataUrl(blob), options, replace);
  }
}
