import type { PDFDocumentLoadingTask, PDFPageProxy } from 'pdfjs-dist';
import { Observable } from 'rxjs';
import { MissingWorkerError } from '../../base/errors/errors';
import './pdf-polyfills';

/** The library's build for older phones. */
export const loadPdfLibrary = () => import('pdfjs-dist/legacy/build/pdf.mjs');

/** Emits the pages of a PDF, given as a data URL. They can be drawn until the subscription ends. */
export function openPdf(source: string): Observable<readonly PDFPageProxy[]> {
  return new Observable((subscriber) => {
    const worker = new Worker(new URL('./pdf.worker', import.meta.url), { type: 'module' });
    worker.onerror = ({ message }) => {
      if (!message) subscriber.error(new MissingWorkerError());
    };
    const task = startReading(source, worker);
    task.then(readPages).then(
      (pages) => {
        subscriber.next(pages);
      },
      (failure: unknown) => {
        subscriber.error(failure);
      },
    );

    const stop = () => {
      worker.terminate();
    };
    return () => void task.then((reading) => reading.destroy()).then(stop, stop);
  });
}

async function startReading(source: string, port: Worker): Promise<PDFDocumentLoadingTask> {
  const { getDocument, PDFWorker } = await loadPdfLibrary();
  const folder = new URL('assets/pdf/', document.baseURI).href;
  return getDocument({
    data: await (await fetch(source)).arrayBuffer(),
    worker: PDFWorker.create({ port }),
    cMapUrl: `${folder}cmaps/`,
    standardFontDataUrl: `${folder}standard_fonts/`,
    wasmUrl: `${folder}wasm/`,
    iccUrl: `${folder}iccs/`,
  });
}

async function readPages(task: PDFDocumentLoadingTask): Promise<readonly PDFPageProxy[]> {
  const pdf = await task.promise;
  return Promise.all(Array.from({ length: pdf.numPages }, (_, index) => pdf.getPage(index + 1)));
}
