/*
 * Shows the documents that pass the filter, and fetches and opens the one that is tapped. If that
 * fails, the reason goes into failed, from which the template shows it below the name until the
 * next tap on that document. Loading the list is up to the parent, which also says through isWhole
 * whether more may come.
 */
import { Component, DestroyRef, inject, input, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonCard } from '@ionic/angular/ion-card';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { TranslatePipe } from '@ngx-translate/core';
import { alertCircleOutline, documentOutline } from 'ionicons/icons';
import { catchError, EMPTY, map } from 'rxjs';
import type { PortalDocumentDto } from '../../api/portal/document';
import { exclusive } from '../../base/helpers/exclusive';
import { SearchFilterPipe } from '../../base/helpers/search-filter-pipe';
import { AppLogger } from '../../core/logging/app-logger';
import { NoViewerError } from '../../shared/documents/file-opener-service';
import { fileIn } from '../../shared/documents/portal-file-client';
import { ResourcesService } from '../../shared/documents/resources-service';

/** Documents by name; a tap opens one in the phone's own viewer. */
@Component({
  selector: 'kpt-document-list',
  imports: [IonCard, IonIcon, IonItem, IonLabel, SearchFilterPipe, TranslatePipe],
  template: `
    @if (data().length) {
      @let found = (data() | searchFilter: filter()) ?? [];
      <ion-card>
        @for (document of found; track document.rid) {
          <ion-item button [detail]="false" (click)="preview(document)">
            <ion-icon slot="start" [icon]="icons.documentOutline" aria-hidden="true" />
            <ion-label color="primary">
              {{ document.name }}
              @if (failed().get(document); as why) {
                <p class="mark">
                  <ion-icon [icon]="icons.alertCircleOutline" color="danger" aria-hidden="true" />
                  {{ why | translate }}
                </p>
              }
            </ion-label>
          </ion-item>
        } @empty {
          @if (isWhole()) {
            <ion-item>
              <p class="muted">{{ 'app.NOTHING_FOUND' | translate }}</p>
            </ion-item>
          }
        }
      </ion-card>
    }
  `,
})
export class DocumentListComponent {
  /**
   * An empty list shows no card at all. "Nothing found" therefore needs documents of which none
   * passes the filter.
   */
  readonly data = input.required<PortalDocumentDto[]>();
  readonly filter = input('');
  /** Whether `data` holds all documents: only then can "nothing found" be said. */
  readonly isWhole = input(true);

  /** Documents that didn't open when last tapped, each with the key of a text that says why. */
  protected readonly failed = signal<ReadonlyMap<PortalDocumentDto, string>>(new Map());
  private readonly resources = inject(ResourcesService);
  private readonly logger = inject(AppLogger);
  private readonly destroyRef = inject(DestroyRef);
  protected readonly icons = { alertCircleOutline, documentOutline };

  /**
   * Each tap starts from a clean state for its document: old message out, then fetch, then open,
   * and a new message only on failure.
   */
  protected readonly preview = exclusive((document: PortalDocumentDto) => {
    // A new Map each time, because a signal compares by identity and wouldn't notice a change
    // inside the old one. The keys are the document objects themselves, so a reloaded list with
    // new objects starts without messages.
    this.failed.update((failed) => new Map([...failed].filter(([one]) => one !== document)));
    const document$ = this.resources.getDocumentBlob(document.rid).pipe(
      map((answer) => {
        // The type is taken from the content that arrived, not guessed from the document's name.
        const content = fileIn(answer);
        return { content, name: document.name, type: content.type };
      }),
    );
    // The DestroyRef is passed along because a tap runs outside an injection context, where
    // takeUntilDestroyed() can't find one itself.
    return this.resources.fetchAndOpen(document$).pipe(
      takeUntilDestroyed(this.destroyRef), // nothing opens after somebody has been signed out
      catchError((failure: unknown) => {
        this.logger.error('Error opening a document', failure);
        // Both values are keys of the dictionary: the template translates whatever stands in the
        // map, so the message of a NoViewerError has to be a key too.
        const why = failure instanceof NoViewerError ? failure.message : 'resources.NOT_OPENED';
        this.failed.update((failed) => new Map([...failed, [document, why]]));
        // Ends the stream normally, so the failure goes no further than the log and the list.
        return EMPTY;
      }),
    );
  });
}
