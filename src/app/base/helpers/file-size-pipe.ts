import { Pipe, type PipeTransform } from '@angular/core';

const units = ['Bytes', 'KB', 'MB', 'GB', 'TB', 'PB', 'EB', 'ZB', 'YB'];

/** Formats a size in bytes: 1536 as "1.5 KB". */
@Pipe({ name: 'fileSize' })
export class FileSizePipe implements PipeTransform {
  /** 0 decimals count as 2. */
  transform(bytes = 0, decimals = 2): string {
    if (bytes === 0) return '0 Bytes';
    const unit = Math.floor(Math.log2(bytes) / 10);
    return `${String(Number((bytes / 1024 ** unit).toFixed(decimals || 2)))} ${units[unit] ?? ''}`;
  }
}
