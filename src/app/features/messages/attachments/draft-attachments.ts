import { inject, Injectable, signal } from '@angular/core';
import { catchError, defer, forkJoin, map, type Observable, of, tap } from 'rxjs';
import type { MessageAttachment } from '../../../api/secure-messaging/message';
import { unlessGone } from '../../../base/errors/unless-gone';
import type { PickedFile } from '../../../shared/files/picked-file';
import { SecureMessageService } from '../secure-message-service';
import { type AttachmentEntry, isPending } from './attachment-entry';

/** Uploads of this size or more show a loader. */
const bytesWorthALoader = 1024;

/** The files of one message while it is written. */
@Injectable()
export class DraftAttachments {
  private readonly messages = inject(SecureMessageService);
  private readonly entries = signal<readonly AttachmentEntry[]>([]);

  /** Includes removed files until the practice has deleted them. */
  readonly files = this.entries.asReadonly();
  /** Whether the patient has added or removed a file. */
  isDirty = false;

  open(attachments: readonly MessageAttachment[]): void {
    this.entries.set(attachments);
  }

  add(file: PickedFile): void {
    this.isDirty = true;
    const { name: fileName, size: fileSize, mimeType: fileMimeType } = file;
    this.entries.update((entries) => [...entries, { fileName, fileSize, fileMimeType, file, addedBytes: fileSize }]);
  }

  remove(entry: AttachmentEntry): void {
    this.isDirty = true;
    this.replace(entry, [{ ...entry, willDelete: true }]);
  }

  shouldShowLoader(): boolean {
    const pending = this.entries().filter(isPending);
    const bytes = pending.reduce((sum, { fileSize }) => sum + fileSize, 0);
    return bytes >= bytesWorthALoader || this.entries().some(({ willDelete, id }) => willDelete && id);
  }

  /** Whether files must still be uploaded or deleted. Of a failed upload, only the answer may have got lost. */
  hasChanges(): boolean {
    return this.entries().some((entry) => isPending(entry) || (entry.willDelete && (entry.id || entry.hasFailed)));
  }

  /** The practice's own records of the files that it has. */
  saved(): MessageAttachment[] {
    return this.entries()
      .filter(({ id }) => id)
      .map(({ file, addedBytes, hasFailed, willDelete, uri, error, ...record }) => record);
  }

  /** Drops the uploaded files, which a new draft doesn't have. */
  forgetSaved(): void {
    this.entries.update((entries) => entries.filter(({ id }) => !id));
  }

  /** Marks each file that isn't uploaded yet as failed. */
  markPending(): void {
    this.entries.update((entries) => entries.map((entry) => (entry.file ? { ...entry, hasFailed: true } : entry)));
  }

  /** Uploads and deletes files. Answers the errors; the next save tries again. */
  saveAttachmentsAsDraft$(threadId: string, messageId: string): Observable<unknown[]> {
    return defer(() => {
      this.entries.update((entries) => entries.filter(({ file, willDelete }) => !(file && willDelete)));
      const changes = this.entries().flatMap((entry) => {
        if (entry.file) return this.upload(entry, entry.file, threadId, messageId);
        return entry.willDelete && entry.id ? this.delete(entry, entry.id, threadId, messageId) : [];
      });
      if (!changes.length) return of([]);
      return forkJoin(changes).pipe(map((failures) => failures.flat()));
    });
  }

  private upload(entry: AttachmentEntry, file: PickedFile, threadId: string, messageId: string): Observable<unknown[]> {
    const { name, mimeType: type, data } = file;
    return this.messages.addAttachment(threadId, messageId, [{ name, type, image: data.replaceAll('\n', '') }]).pipe(
      map((added) => {
        // looked up again: the patient may have removed the file meanwhile
        const { willDelete = false, addedBytes = 0 } = this.entries().find((one) => one.file === file) ?? {};
        this.replace(
          entry,
          added.map((record) => ({ ...record, addedBytes, willDelete })),
        );
        return [];
      }),
      catchError((failure: unknown) => of([failure])),
    );
  }

  private delete(entry: AttachmentEntry, id: string, threadId: string, messageId: string): Observable<unknown[]> {
    return this.messages.deleteAttachment(threadId, messageId, [id]).pipe(
      unlessGone(),
      tap(() => {
        this.replace(entry, []);
      }),
      map(() => []),
      catchError((failure: unknown) => of([failure])),
    );
  }

  private replace(entry: AttachmentEntry, by: readonly AttachmentEntry[]): void {
    const isSame = entry.file
      ? ({ file }: AttachmentEntry) => file === entry.file
      : ({ id }: AttachmentEntry) => id === entry.id;
    this.entries.update((entries) => entries.flatMap((one) => (isSame(one) ? by : [one])));
  }
}
