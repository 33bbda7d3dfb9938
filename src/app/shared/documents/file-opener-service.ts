import type { FileOpenerPlugin } from '@capacitor-community/file-opener';
import { inject, Injectable } from '@angular/core';
import { Overlays } from '../../base/feedback/overlays';
import { nativePort } from '../../base/native/native-port';

/** Hands files to the phone's own viewers. */
@Injectable({ providedIn: 'root' })
export class FileOpenerService {
  private readonly overlays = inject(Overlays);
  private readonly opener = nativePort<Pick<FileOpenerPlugin, 'open'>>('FileOpener', {
    open: () => {
      // Not waited for: callers show their loading overlay until the file is open.
      void this.overlays.askAlert({
        header: 'Open File Error',
        subHeader: 'Not Supported',
        message: 'This feature is not supported on the current platform.',
        buttons: ['OK'],
      });
      return Promise.resolve();
    },
  });

  openFile(filePath: string, contentType: string): Promise<void> {
    return this.opener.open({ filePath, contentType });
  }
}
