import { Pipe, type PipeTransform } from '@angular/core';

const units = ['Bytes', 'KB', 'MB', 'GB', 'TB', 'PB', 'EB', 'ZB', 'YB'];

/** 1536 reads "1.5 KB". */
@Pipe({ name: 'fileSize' })
export class FileSizePipe implements PipeTransform {
  /** No decimals means two. */
  transform(bytes = 0, decimals = 2): string {
    if (bytes === 0) return '0 Bytes';
    const unit = Math.floor(Math.log2(bytes) / 10);
    return `${String(Number((bytes / 1024 ** unit).toFixed(decimals || 2)))} ${units[unit] ?? ''}`;
  }
}
