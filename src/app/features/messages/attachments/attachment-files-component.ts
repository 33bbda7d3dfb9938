import { Component, DestroyRef, inject, input } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { documentOutline } from 'ionicons/icons';
import { map, tap } from 'rxjs';
import { exclusive } from '../../../base/helpers/exclusive';
import { FileSizePipe } from '../../../base/helpers/file-size-pipe';
import { toDocumentMimeType } from '../../../shared/documents/document-mime-type';
import { ResourcesService } from '../../../shared/documents/resources-service';
import { SecureMessageService } from '../secure-message-service';
import { SharedMessagingModule } from '../shared-messaging-module';
import type { AttachmentEntry } from './attachment-entry';

/** The files of a message; a tap opens one in the phone's own viewer. */
@Component({
  selector: 'kpt-attachment-files',
  imports: [FileSizePipe, SharedMessagingModule],
  template: `
    @for (file of files(); track file.id) {
      <ion-item button [detail]="false" (click)="preview(file)">
        <ion-icon slot="start" [icon]="icons.documentOutline" aria-hidden="true" />
        <ion-label>
          <div class="cut">{{ file.fileName }}</div>
          <p>{{ file.fileSize | fileSize }}</p>
        </ion-label>
      </ion-item>
    }
  `,
})
export class AttachmentFilesComponent {
  readonly threadId = input.required<string>();
  readonly messageId = input.required<string>();
  readonly files = input.required<readonly AttachmentEntry[]>();

  private readonly messages = inject(SecureMessageService);
  private readonly resources = inject(ResourcesService);
  private readonly destroyRef = inject(DestroyRef);
  protected readonly icons = { documentOutline };

  protected readonly preview = exclusive((file: AttachmentEntry) => {
    const document$ = this.messages.getAttachment(this.threadId(), this.messageId(), file.id ?? '').pipe(
      map(({ image, name, type }) => {
        file.fileMimeType = toDocumentMimeType(type);
        return { content: image, name, type };
      }),
    );
    return this.resources.fetchAndOpen(document$).pipe(
      tap({
        next: (uri) => {
          file.uri = uri;
        },
        error: ({ message }: Error) => {
          file.error = message;
        },
      }),
      takeUntilDestroyed(this.destroyRef), // doesn't open a file that arrives after the sign-out
    );
  });
}
