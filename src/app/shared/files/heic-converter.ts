import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { MissingWorkerError } from '../../base/errors/errors';
import type { PickedFile } from './picked-file';
import { readAsBase64 } from './read-as-base64';

export interface HeicJob {
  readonly file: Blob;
  readonly quality: number;
}

const heicBrands = ['mif1', 'msf1', 'heic', 'heix', 'hevc', 'hevx'];

/** Takes the bytes 8 to 11 of a file, which name its kind. */
function isHeic(brand: string): boolean {
  return heicBrands.includes(brand.replace('\0', ' ').trim());
}

/** A plain loop: `Uint8Array.from` with a callback takes ten times as long. */
function decodeBase64(data: string): Uint8Array<ArrayBuffer> {
  const text = atob(data);
  const bytes = new Uint8Array(text.length);
  for (let index = 0; index < text.length; index += 1) bytes[index] = text.charCodeAt(index);
  return bytes;
}

/** Turns the pictures that iPhones take into JPEG, which the practice's systems can read. */
@Injectable({ providedIn: 'root' })
export class HeicConverter {
  private readonly translate = inject(TranslateService);

  /** Returns any other file unchanged. Quality goes from 0 to 1. */
  async convertHeicToJpeg(file: File, quality = 0.5): Promise<File> {
    if (!isHeic(await file.slice(8, 12).text())) return file;
    const name = file.name.replace(/\.[^/.]+$/, '.jpeg');
    return new File([await this.decode({ file, quality })], name, { type: 'image/jpeg' });
  }

  /** `size` stays that of the original file. */
  async convertPickedFile(pickedFile: PickedFile): Promise<PickedFile> {
    // Decodes only the first twelve bytes (16 characters).
    if (!isHeic(atob(pickedFile.data.slice(0, 16)).slice(8))) return pickedFile;
    const content = decodeBase64(pickedFile.data);
    const file = await this.convertHeicToJpeg(new File([content], pickedFile.name, { type: pickedFile.mimeType }));
    return { ...pickedFile, name: file.name, mimeType: file.type, data: await readAsBase64(file) };
  }

  toDataUrl({ mimeType, data }: PickedFile): string {
    return `data:${mimeType};base64,${data}`;
  }

  /** Runs the large, slow decoder in a worker, whose end frees its memory. */
  private decode(job: HeicJob): Promise<Blob> {
    const worker = new Worker(new URL('./heic.worker', import.meta.url), { type: 'module' });
    return new Promise<Blob>((resolve, reject) => {
      const fail = () => {
        reject(new Error(this.translate.instant('app.PICTURE_UNREADABLE') as string));
      };
      worker.onmessage = ({ data }: MessageEvent<Blob | null>) => {
        if (data) resolve(data);
        else fail();
      };
      worker.onerror = ({ message }) => {
        if (message) fail();
        else reject(new MissingWorkerError());
      };
      worker.postMessage(job);
    }).finally(() => {
      worker.terminate();
    });
  }
}
