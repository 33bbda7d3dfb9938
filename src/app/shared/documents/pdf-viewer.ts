import { inject, Injectable } from '@angular/core';
import { from, lastValueFrom, map, type Observable, switchMap } from 'rxjs';
import { Overlays } from '../../base/feedback/overlays';
import { withLoader } from '../../base/feedback/with-loader';
import { readBlobAsDataUrl } from './read-blob-as-data-url';

@Injectable({ providedIn: 'root' })
export class PdfViewer {
  private readonly overlays = inject(Overlays);

  /** Opens the viewer at once; the viewer fetches the document, and says if that fails. */
  async show(document$: Observable<Blob>): Promise<void> {
    await this.overlays.openModal(
      loadViewer,
      { downloader$: document$.pipe(switchMap(readBlobAsDataUrl)) },
      {
        cssClass: 'modal-fullscreen',
        keyboardClose: false,
        htmlAttributes: { 'aria-label': 'app.DOCUMENT' },
      },
    );
  }
}

const loadViewer = () =>
  lastValueFrom(
    from(import('./pdf-viewer-component')).pipe(
      map((file) => file.PdfViewerComponent),
      withLoader(),
    ),
  );
