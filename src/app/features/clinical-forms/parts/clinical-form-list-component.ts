/*
 * Draws forms as rows, or placeholders while there is no data, and opens the tapped one. A tap
 * loads the handler code, makes a handler for the item, listens for its status and only then runs
 * `sign` or `view`. The handler is kept in a field so that it can be told when the list goes away.
 * Its status is passed to the parent, which has to read the list again.
 */
import {
  Component,
  DestroyRef,
  inject,
  Injector,
  input,
  type OnDestroy,
  output,
  runInInjectionContext,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { TranslatePipe } from '@ngx-translate/core';
import { createOutline, documentTextOutline } from 'ionicons/icons';
import { defer, switchMap, take } from 'rxjs';
import type { ClinicalFormItem } from '../../../api/portal/clinical-form';
import { withLoader } from '../../../base/feedback/with-loader';
import { exclusive } from '../../../base/helpers/exclusive';
import { PatientPortalFeatureFlagService } from '../../../core/session/patient-portal-feature-flag-service';
import { FoldingListComponent, RowDirective } from '../../../shared/widgets/folding-list-component';
import { RowPlaceholderComponent } from '../../../shared/widgets/row-placeholder-component';
import type { ClinicalFormHandler } from '../handlers/clinical-form-handler';

/** Forms and documents as rows, each with the button that opens it. */
@Component({
  selector: 'kpt-clinical-form-list',
  imports: [
    FoldingListComponent,
    IonButton,
    IonIcon,
    IonItem,
    IonLabel,
    RowDirective,
    RowPlaceholderComponent,
    TranslatePipe,
  ],
  template: `
    @if (data(); as items) {
      <kpt-folding-list [maxLengthForShortView]="maxLengthFormView()">
        <ion-item *kptRow="let item of items">
          <ion-icon
            slot="start"
            [icon]="item.isSigned ? icons.documentTextOutline : icons.createOutline"
            aria-hidden="true"
          />
          <ion-label>
            <div class="split">
              <div>
                <h3>{{ item.title }}</h3>
                @if (item.description) {
                  <p [class.error]="item.isPastDue && !item.isSigned">{{ item.description }}</p>
                }
              </div>
              @if (item.isSigned) {
                @let text = 'app.VIEW' | translate;
                <ion-button
                  size="small"
                  fill="outline"
                  [attr.aria-label]="text + ': ' + item.title"
                  (click)="view(item)"
                >
                  {{ text }}
                </ion-button>
              } @else {
                @let text = 'app.START' | translate;
                <ion-button size="small" [attr.aria-label]="text + ': ' + item.title" (click)="sign(item)">
                  {{ text }}
                </ion-button>
              }
            </div>
          </ion-label>
        </ion-item>
      </kpt-folding-list>
    } @else {
      @for (row of [1, 2, 3]; track row) {
        <kpt-row-placeholder />
      }
    }
  `,
})
export class ClinicalFormListComponent implements OnDestroy {
  /** Undefined while loading. */
  readonly data = input.required<readonly ClinicalFormItem[] | undefined>();
  /** How many rows are shown; the others are folded. */
  readonly maxLengthFormView = input(Infinity);
  /** Emits when the list has to be read again: true when the patient may be asked how it went. */
  readonly statusChanged = output<boolean>();

  /**
   * Needed because the handler is made after an `await`, when the injection context of the
   * component is long gone.
   */
  private readonly injector = inject(Injector);
  /**
   * Passed to `takeUntilDestroyed` by hand, since that runs at a tap and can't inject it there.
   */
  private readonly destroyRef = inject(DestroyRef);
  /**
   * False until the flag has arrived, so a form finished before that doesn't lead to a review
   * request.
   */
  protected readonly useInAppReviewFeatureFlag = toSignal(
    inject(PatientPortalFeatureFlagService).isInAppReviewEnabled(),
    { initialValue: false },
  );
  /**
   * The handler of the latest tap; undefined until its code has been loaded for the first time.
   */
  private handler: ClinicalFormHandler | undefined;
  protected readonly icons = { createOutline, documentTextOutline };

  /**
   * `takeUntilDestroyed` in `openForm` stands before `switchMap` and so ends only the loading of
   * the handler. A form that the handler is already fetching has to be stopped through the handler
   * itself.
   */
  ngOnDestroy(): void {
    this.handler?.destroy();
  }

  protected sign(item: ClinicalFormItem): void {
    void this.openForm(item, 'sign');
  }

  protected view(item: ClinicalFormItem): void {
    void this.openForm(item, 'view');
  }

  /** Opens a form, and no other one until the patient is back. */
  private readonly openForm = exclusive((item: ClinicalFormItem, mode: 'sign' | 'view') =>
    defer(() => this.getFormHandler(item)).pipe(
      takeUntilDestroyed(this.destroyRef),
      withLoader(),
      switchMap((handler) => {
        // Set before the form is opened, so that `ngOnDestroy` can reach the handler while the
        // form is still loading.
        this.handler = handler;
        // Subscribed before `handler[mode]` runs, because the status comes from a Subject and an
        // earlier value would be lost. Only the first status counts for each opening. The
        // subscription ends with the component, as an output of a destroyed component throws on
        // `emit`.
        handler
          .statusChanged()
          .pipe(take(1), takeUntilDestroyed(this.destroyRef))
          .subscribe((isDone) => {
            // Emits in either case, since the list has to be read again; the value only tells
            // whether to ask for a review. A finished form with the flag off gives `true && true
            // && false`, so false.
            this.statusChanged.emit(isDone && handler.isReviewEligible && this.useInAppReviewFeatureFlag());
          });
        // May be an observable or a promise; `switchMap` takes both, and turns an error thrown by
        // the call itself into an error of the stream.
        return handler[mode](item);
      }),
    ),
  );

  /** Loads the code for opening forms only at a tap: home has this list, too. */
  private async getFormHandler(item: ClinicalFormItem): Promise<ClinicalFormHandler> {
    // Later taps get the module that is already loaded, but still a new handler each.
    const { createHandler } = await import('../handlers/create-handler');
    return runInInjectionContext(this.injector, () => createHandler(item));
  }
}
