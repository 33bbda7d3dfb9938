import { Component, inject, output } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Platform } from '@ionic/angular/platform';
import { TranslateService } from '@ngx-translate/core';
import { alertCircleOutline, attachOutline, closeOutline, documentOutline } from 'ionicons/icons';
import { defer, lastValueFrom } from 'rxjs';
import { Overlays } from '../../../base/feedback/overlays';
import { withLoader } from '../../../base/feedback/with-loader';
import { exclusive } from '../../../base/helpers/exclusive';
import { FileSizePipe } from '../../../base/helpers/file-size-pipe';
import { PlatformName } from '../../../base/helpers/platform-name';
import { PatientPortalFeatureFlagService } from '../../../core/session/patient-portal-feature-flag-service';
import { FilePickerService } from '../../../shared/files/file-picker-service';
import { HeicConverter } from '../../../shared/files/heic-converter';
import type { ChosenFile } from '../../../shared/files/picked-file';
import { SharedMessagingModule } from '../shared-messaging-module';
import type { AttachmentEntry } from './attachment-entry';
import { type Refusal, validateAttachFile } from './attachment-limits';
import { AttachmentSource } from './attachment-source';
import { DraftAttachments } from './draft-attachments';

@Component({
  selector: 'kpt-draft-attachments',
  imports: [FileSizePipe, SharedMessagingModule],
  template: `
    <ion-card>
      @for (entry of attachments.files(); track entry.file ?? entry.id) {
        @if (!entry.willDelete) {
          <ion-item>
            <ion-icon slot="start" [icon]="icons.documentOutline" aria-hidden="true" />
            <ion-label>
              <div class="cut">{{ entry.fileName }}</div>
              <p>{{ entry.fileSize | fileSize }}</p>
              @if (entry.hasFailed) {
                <p class="mark">
                  <ion-icon [icon]="icons.alertCircleOutline" color="danger" aria-hidden="true" />
                  {{ 'messages.NOT_UPLOADED' | translate }}
                </p>
              }
            </ion-label>
            <ion-button
              slot="end"
              fill="clear"
              color="medium"
              [attr.aria-label]="'messages.REMOVE_FILE' | translate: { name: entry.fileName }"
              (click)="removeFile(entry)"
            >
              <ion-icon slot="icon-only" [icon]="icons.closeOutline" aria-hidden="true" />
            </ion-button>
          </ion-item>
        }
      }
      <ion-item button [detail]="false" (click)="displayFilePicker()">
        <ion-icon slot="start" [icon]="icons.attachOutline" color="primary" aria-hidden="true" />
        <ion-label color="primary">{{ 'messages.ADD_ATTTACHMENT' | translate }}</ion-label>
      </ion-item>
    </ion-card>
  `,
})
export class DraftAttachmentsComponent {
  /** True after a file was added, false after one was taken out. */
  readonly attachmentChanged = output<boolean>();

  protected readonly attachments = inject(DraftAttachments);
  private readonly picker = inject(FilePickerService);
  private readonly converter = inject(HeicConverter);
  private readonly overlays = inject(Overlays);
  private readonly translate = inject(TranslateService);
  private readonly isIos = inject(Platform).is(PlatformName.ios);
  private readonly heicHeifEnabled = toSignal(
    inject(PatientPortalFeatureFlagService).isSecureMessagingHeicHeifSupportEnabled(),
    { initialValue: false },
  );
  protected readonly icons = { alertCircleOutline, attachOutline, closeOutline, documentOutline };

  protected readonly displayFilePicker = exclusive(async () => {
    const file = await this.pickFile();
    if (file) await lastValueFrom(defer(() => this.attachFileFromDevice(file)).pipe(withLoader()));
  });

  protected readonly removeFile = exclusive(async (entry: AttachmentEntry) => {
    const answer = await this.overlays.askAlert({
      header: 'app.ARE_YOU_SURE_REMOVE_ITEM',
      buttons: [
        { text: 'app.YES_DELETE', role: 'destructive' },
        { text: 'app.NO', role: 'cancel' },
      ],
    });
    if (answer !== 'destructive') return;
    this.attachments.remove(entry);
    this.attachmentChanged.emit(false);
  });

  /** On an iPhone asks first whether to pick a photo or a document. */
  private async pickFile(): Promise<ChosenFile | undefined> {
    if (!this.isIos) return this.picker.pickFile();
    const sources = [
      { text: 'messages.PHOTOS', value: AttachmentSource.Photos },
      { text: 'messages.DOCUMENTS', value: AttachmentSource.Documents },
    ];
    const source = await this.overlays.chooseAction<AttachmentSource>(sources, 'messages.ADD_ATTTACHMENT');
    if (source === AttachmentSource.Photos) return this.picker.pickPhoto();
    return source === AttachmentSource.Documents ? this.picker.pickFile() : undefined;
  }

  private async attachFileFromDevice(chosen: ChosenFile): Promise<void> {
    const refusal = validateAttachFile(chosen, this.attachments.files(), this.heicHeifEnabled());
    if (refusal) throw new Error(this.text(refusal.text, refusal.values));
    const file = await chosen.read();
    this.attachments.add(this.heicHeifEnabled() ? await this.converter.convertPickedFile(file) : file);
    this.attachmentChanged.emit(true);
  }

  private text(key: string, values?: Refusal['values']): string {
    return this.translate.instant(key, values) as string;
  }
}
