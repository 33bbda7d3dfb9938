import { inject, Injectable } from '@angular/core';
import type { FileOpenerPlugin } from '@capacitor-community/file-opener';
import { Overlays } from '../../base/feedback/overlays';
import { nativePort } from '../../base/native/native-port';

/** The plugin's error code, on both systems, when the phone has no app for a file. */
const noViewer = '8';

/** The phone has no app for a file. */
export class NoViewerError extends Error {
  constructor() {
    super('app.NO_VIEWER');
  }
}

/** Hands files to the phone's own viewers. */
@Injectable({ providedIn: 'root' })
export class FileOpenerService {
  private readonly overlays = inject(Overlays);
  private readonly opener = nativePort<Pick<FileOpenerPlugin, 'open'>>('FileOpener', {
    open: () => {
      // Not awaited: the callers' loading overlay would stay meanwhile.
      void this.overlays.askAlert({
        header: 'Open File Error',
        message: 'This feature is not supported on the current platform.',
        buttons: ['OK'],
      });
      return Promise.resolve();
    },
  });

  async openFile(filePath: string, contentType: string): Promise<void> {
    try {
      await this.opener.open({ filePath, contentType });
    } catch (failure) {
      throw (failure as { code?: unknown }).code === noViewer ? new NoViewerError() : failure;
    }
  }
}
