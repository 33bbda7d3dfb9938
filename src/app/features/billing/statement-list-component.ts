/*
 * Shows statements in a card with three states: a placeholder row while `data` is null, a sentence
 * when it is empty, and a folding list otherwise. The parent supplies `data`; nothing here loads
 * the list. The header button, disabled until there is a statement, fetches one file for all of
 * them and hands it on to be opened.
 */
import { Component, DestroyRef, inject, input, model } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonCardContent } from '@ionic/angular/ion-card-content';
import { TranslatePipe } from '@ngx-translate/core';
import { forkJoin, map } from 'rxjs';
import type { StatementDto } from '../../api/portal/billing';
import { exclusive } from '../../base/helpers/exclusive';
import { UserContextService } from '../../core/session/user-context-service';
import { fileIn } from '../../shared/documents/portal-file-client';
import { ResourcesService } from '../../shared/documents/resources-service';
import { FoldingListComponent, RowDirective } from '../../shared/widgets/folding-list-component';
import { RowPlaceholderComponent } from '../../shared/widgets/row-placeholder-component';
import { BillingService } from './billing-service';
import { StatementComponent } from './statement-component';

/** The practice's statements, to read one by one or to keep as one file. */
@Component({
  selector: 'kpt-statement-list',
  imports: [
    FoldingListComponent,
    IonButton,
    IonCard,
    IonCardContent,
    RowDirective,
    RowPlaceholderComponent,
    StatementComponent,
    TranslatePipe,
  ],
  template: `
    <section>
      <header class="split">
        <h2>{{ 'billing.STATEMENTS' | translate }}</h2>
        <ion-button fill="clear" [disabled]="!data()?.length" (click)="downloadAll()">
          {{ 'billing.DOWNLOAD_ALL' | translate }}
        </ion-button>
      </header>
      <ion-card>
        @if (data(); as statements) {
          @if (statements.length > 0) {
            <kpt-folding-list [maxLengthForShortView]="5" [(isExpanded)]="isExpanded">
              <kpt-statement *kptRow="let statement of statements" [statement]="statement" />
            </kpt-folding-list>
          } @else {
            <ion-card-content>
              <p>{{ 'billing.NO_STATEMENTS' | translate }}</p>
            </ion-card-content>
          }
        } @else {
          <kpt-row-placeholder />
        }
      </ion-card>
    </section>
  `,
})
export class StatementListComponent {
  /** Null while loading. */
  readonly data = input.required<readonly StatementDto[] | null>();
  /**
   * A model, so that a parent can bind it both ways; the folding list writes its own changes back
   * through it.
   */
  readonly isExpanded = model(false);
  private readonly billing = inject(BillingService);
  private readonly resources = inject(ResourcesService);
  private readonly userContext = inject(UserContextService);
  /**
   * `takeUntilDestroyed` is called at the click, outside an injection context, where it can't find
   * this reference by itself.
   */
  private readonly destroyRef = inject(DestroyRef);

  protected readonly downloadAll = exclusive(() => {
    // `forkJoin` emits once, after both sources have completed, with the last value of each. So
    // `clientId$` has to complete as well, or the file would never be passed on.
    const document$ = forkJoin([this.userContext.clientId$, this.billing.previewAllStatements()]).pipe(
      map(([clientId, answer]) => {
        // Kept in a variable because the file also tells its own type. A client id of 7 gives the
        // name `Statements_7.pdf`.
        const content = fileIn(answer);
        return { content, name: `Statements_${String(clientId)}.pdf`, type: content.type };
      }),
    );
    // Ends with the page, so that no file opens after a sign-out.
    return this.resources.fetchAndOpen(document$).pipe(takeUntilDestroyed(this.destroyRef));
  });
}
