/*
 * Shows the practice's documents in pages and lets the patient search among them. The paged list
 * asks the service for one page at a time, and the signals derived from it stay in step with what
 * it holds. A search text starts an effect that keeps asking for further pages, so scrolling and
 * searching both end in the same loadMore call.
 */
import { Component, computed, effect, inject, signal } from '@angular/core';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSearchbar } from '@ionic/angular/ion-searchbar';
import { IonSkeletonText } from '@ionic/angular/ion-skeleton-text';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadFailedComponent } from '../../base/feedback/load-failed-component';
import { LeaveRef } from '../../base/helpers/leave-ref';
import { ResourcesService } from '../../shared/documents/resources-service';
import { ListFootComponent } from '../../shared/pages/list-foot-component';
import { pageList } from '../../shared/pages/page-list';
import { RefreshablePage } from '../../shared/pages/refreshable-page';
import { DocumentListComponent } from './document-list-component';

const pageSize = 20;

/** What the practice has written for its patients. */
@Component({
  selector: 'kpt-resources',
  templateUrl: './resources-page.html',
  providers: [LeaveRef],
  imports: [
    DocumentListComponent,
    IonCard,
    IonContent,
    IonItem,
    IonLabel,
    IonSearchbar,
    IonSkeletonText,
    ListFootComponent,
    LoadFailedComponent,
    TranslatePipe,
  ],
})
export class ResourcesPage extends RefreshablePage {
  private readonly resources = inject(ResourcesService);
  /**
   * The isOnScreen member is inherited, so it exists before this initializer runs. The next field
   * reads the list at once and has to stay below it.
   */
  protected readonly list = pageList(this.isOnScreen, (page) => this.resources.getPortalForms(page, pageSize));
  readonly isLoading = this.list.isLoading;
  /**
   * An empty array stands both for nothing loaded and for no documents.
   */
  protected readonly documents = computed(() => this.list.value()?.items ?? []);
  /**
   * Starts at 0 while totalPages starts at -1, so the two differ until the first answer.
   */
  protected readonly currentPage = computed(() => this.list.value()?.currentPage ?? 0);
  /** -1 until the practice has answered. */
  protected readonly totalPages = computed(() => this.list.value()?.totalPages ?? -1);
  protected readonly searchFilter = signal('');

  constructor() {
    super();
    // Loads the rest of the list during a search: the document may stand anywhere in it.
    effect(() => {
      // An empty filter loads nothing. A failed page stops the loading too, or the effect could
      // request the same page over and over.
      if (this.searchFilter() && !this.list.moreError()) this.list.loadMore();
    });
  }

  override refreshData(): void {
    this.list.refresh();
  }

  loadData(): void {
    this.list.loadMore();
  }
}
