import type { Directory } from '@capacitor/filesystem';
import { Injectable } from '@angular/core';
import { nativePort } from '../../base/native/native-port';
import { readBlobAsDataUrl } from './read-blob-as-data-url';

export interface FileOptions {
  readonly path: string;
  readonly directory: `${Directory}`;
}

/** What the app does with the phone's files. */
interface Files {
  stat(options: FileOptions): Promise<unknown>;
  deleteFile(options: FileOptions): Promise<void>;
  writeFile(options: FileOptions & { data: string; recursive: boolean }): Promise<{ uri: string }>;
}

/** A browser keeps no patient's files: nobody could open them there, and anybody might find them later. */
const browserFiles: Files = {
  stat: () => Promise.reject(new Error('No files in a browser')),
  deleteFile: () => Promise.resolve(),
  writeFile: ({ path }) => Promise.resolve({ uri: path }),
};

/** Writes files on the phone. */
@Injectable({ providedIn: 'root' })
export class FileWriterService {
  private readonly files = nativePort('Filesystem', browserFiles);

  fileExists(options: FileOptions): Promise<boolean> {
    return this.files.stat(options).then(
      () => true,
      () => false,
    );
  }

  /** Takes base 64, bare or as a data URL; answers where the file is. */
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
