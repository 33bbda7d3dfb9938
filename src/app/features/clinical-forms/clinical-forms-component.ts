import { Component, computed, inject, signal } from '@angular/core';
import { IonAccordion } from '@ionic/angular/ion-accordion';
import { IonAccordionGroup } from '@ionic/angular/ion-accordion-group';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSkeletonText } from '@ionic/angular/ion-skeleton-text';
import { TranslatePipe } from '@ngx-translate/core';
import { LeaveRef } from '../../base/helpers/leave-ref';
import { ListFootComponent } from '../../shared/pages/list-foot-component';
import { pageData } from '../../shared/pages/page-data';
import { pageList } from '../../shared/pages/page-list';
import { RefreshablePage } from '../../shared/pages/refreshable-page';
import { assignedForms } from './assigned-forms';
import { ClinicalFormService } from './clinical-form-service';
import { FormSectionComponent } from './form-section-component';
import { ShareDocumentsFeatureFlagService } from './share-documents-feature-flag-service';

const pageSize = 5;

/** The forms that wait for the patient. Below them what was filled in and what the practice shares; or, where it shares nothing, all forms. */
@Component({
  selector: 'kpt-clinical-forms',
  templateUrl: './clinical-forms-component.html',
  imports: [
    FormSectionComponent,
    IonAccordion,
    IonAccordionGroup,
    IonCard,
    IonContent,
    IonItem,
    IonLabel,
    IonSkeletonText,
    ListFootComponent,
    TranslatePipe,
  ],
  providers: [LeaveRef],
})
export class ClinicalFormsComponent extends RefreshablePage {
  private readonly forms = inject(ClinicalFormService);
  private readonly shareDocuments = inject(ShareDocumentsFeatureFlagService);
  /** How many rows a section shows; the rest is folded. */
  protected readonly maxLengthFormView = 5;

  /** Whether the practice shares documents. Asked only on entering the page: the answer changes its layout. */
  private readonly sharing = pageData(this.isOnScreen, () => this.shareDocuments.useSharePatientChartDocuments());
  protected readonly isLayoutKnown = computed(() => this.sharing.value() !== undefined);
  protected readonly enabledShareDocuments = computed(() => !!this.sharing.value());
  private readonly isReady = computed(() => this.isOnScreen() && !this.sharing.isLoading());
  private readonly isShared = computed(() => this.isReady() && this.enabledShareDocuments());
  private readonly isPaged = computed(() => this.isReady() && !this.enabledShareDocuments());

  protected readonly yourForms = assignedForms(this.isOnScreen, 20);
  protected readonly allForms = pageList(this.isPaged, (page) => this.forms.getClinicalForms(page, pageSize));
  protected readonly completedForms = pageData(this.isShared, () => this.forms.getCompletedForms());
  protected readonly documents = pageData(this.isShared, () => this.forms.getSharedDocuments());
  private readonly others = [this.allForms, this.completedForms, this.documents];
  readonly isLoading = computed(() => [this.sharing, this.yourForms, ...this.others].some((part) => part.isLoading()));

  /** Whether the list of all forms is unfolded: only then can more of it be loaded. */
  protected readonly isExpandedAllForms = signal(true);

  constructor() {
    super();
    this.refreshOnReturn();
  }

  override refreshData(): void {
    this.yourForms.refresh();
    for (const part of this.others) part.refresh();
  }

  protected refreshForms(checkFeedback: boolean): void {
    this.yourForms.refreshAfterForm(checkFeedback);
    for (const part of this.others) part.refresh();
  }
}
