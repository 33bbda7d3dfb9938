import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { PickedFile } from './picked-file';
import { readBlobAsDataUrl } from './read-blob-as-data-url';

export interface HeicJob {
  readonly file: Blob;
  readonly quality: number;
}

const heicBrands = ['mif1', 'msf1', 'heic', 'heix', 'hevc', 'hevx'];

/** Turns the pictures that iPhones take into JPEG, which the practice's systems can read. */
@Injectable({ providedIn: 'root' })
export class HeicConverter {
  private readonly translate = inject(TranslateService);

  /** Answers any other file as it is. Quality goes from 0 to 1. */
  async convertHeicToJpeg(file: File, quality = 0.5): Promise<File> {
    const brand = new TextDecoder().decode(await file.slice(8, 12).arrayBuffer());
    if (!heicBrands.includes(brand.replace('\0', ' ').trim())) return file;
    const name = file.name.replace(/\.[^/.]+$/, '.jpeg');
    return new File([await this.decode({ file, quality })], name, { type: 'image/jpeg' });
  }

  /** `size` stays that of the file as it was picked. */
  async convertPickedFile(pickedFile: PickedFile): Promise<PickedFile> {
    const content = Uint8Array.from(atob(pickedFile.data), (character) => character.charCodeAt(0));
    const file = await this.convertHeicToJpeg(new File([content], pickedFile.name, { type: pickedFile.mimeType }));
    const dataUrl = await readBlobAsDataUrl(file);
    return { ...pickedFile, name: file.name, mimeType: file.type, data: dataUrl.slice(dataUrl.indexOf(',') + 1) };
  }

  toDataUrl({ mimeType, data }: PickedFile): string {
    return `data:${mimeType};base64,${data}`;
  }

  /** The decoder is large and slow: it loads with the first picture, works beside the app and leaves its memory behind. */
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
      worker.onerror = fail;
      worker.postMessage(job);
    }).finally(() => {
      worker.terminate();
    });
  }
}
