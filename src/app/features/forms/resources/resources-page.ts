/*
 * Loads a list of documents page by page and appends each page to those already there. Entering
 * the view starts from nothing through refreshData, and loadData then fetches the page after the
 * current one. At most one request counts at a time, and a new one cancels the one before. The
 * signals for pages, loading and failure change with that request.
 */
import { Component, computed, DestroyRef, inject, signal } from '@angular/core';
import type { InfiniteScrollCustomEvent } from '@ionic/angular';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonInfiniteScroll } from '@ionic/angular/ion-infinite-scroll';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSearchbar } from '@ionic/angular/ion-searchbar';
import { IonSkeletonText } from '@ionic/angular/ion-skeleton-text';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '@ngx-translate/core';
import { finalize, Subscription } from 'rxjs';
import type { PortalDocumentDto } from '../../../api/portal/document';
import { type RegistrablePage, RefreshManagerService } from '../../../core/refresh/refresh-manager-service';
import { ResourcesService } from '../../../shared/documents/resources-service';
import { LoadFailedComponent } from '../../../shared/feedback/load-failed-component';
import { LeaveRef, takeUntilLeave } from '../../../shared/helpers/leave-ref';
import { DocumentListComponent } from './document-list-component';

const pageSize = 20;

/** What the practice has written for its patients. Further pages of the list come as one scrolls. */
@Component({
  selector: 'kpt-resources',
  templateUrl: './resources-page.html',
  providers: [LeaveRef],
  imports: [
    DocumentListComponent,
    IonButton,
    IonCard,
    IonContent,
    IonInfiniteScroll,
    IonItem,
    IonLabel,
    IonSearchbar,
    IonSkeletonText,
    IonSpinner,
    LoadFailedComponent,
    TranslatePipe,
  ],
})
export class ResourcesPage implements RegistrablePage {
  private readonly resources = inject(ResourcesService);
  private readonly refreshManager = inject(RefreshManagerService);
  private readonly leaveRef = inject(LeaveRef);
  private readonly destroyRef = inject(DestroyRef);

  protected readonly documents = signal<PortalDocumentDto[]>([]);
  /**
   * The last page that has arrived, 0 before the first. It moves only with an answer, so a page
   * that failed is the next one asked for.
   */
  protected readonly currentPage = signal(0);
  /** -1 until the practice has answered. */
  protected readonly totalPages = signal(-1);
  protected readonly searchFilter = signal('');
  protected readonly hasFailed = signal(false);
  /**
   * False before the first answer, as 0 isn't below -1. With three pages it is true after page 1
   * and false after page 3.
   */
  protected readonly hasMore = computed(() => this.currentPage() < this.totalPages());
  readonly isLoading = signal(false);
  /**
   * An empty subscription, so that the first loadData can cancel it like any other.
   */
  private request = Subscription.EMPTY;

  ionViewWillEnter(): void {
    this.refreshManager.register(this, this.leaveRef);
  }

  ionViewDidEnter(): void {
    this.refreshData();
  }

  ionViewDidLeave(): void {
    this.leaveRef.leave();
  }

  /**
   * The state is reset before the loading, because loadData works out the page from it: 0 + 1
   * gives page 1.
   */
  refreshData(): void {
    this.documents.set([]);
    this.currentPage.set(0);
    this.totalPages.set(-1);
    this.loadData();
  }

  /** Takes the place of a request that is still running: its page belongs to the list as it was before. */
  loadData(scroll?: InfiniteScrollCustomEvent): void {
    // Has to come before isLoading turns true. Cancelling runs the finalize of the old request at
    // once, which sets isLoading to false and would otherwise hide that the new one is running.
    this.request.unsubscribe();
    this.isLoading.set(true);
    this.hasFailed.set(false);
    this.request = this.resources
      .getPortalForms(this.currentPage() + 1, pageSize)
      .pipe(
        takeUntilLeave(this.leaveRef, this.destroyRef),
        finalize(() => {
          // Runs after an answer, a failure and a cancellation alike, so the loading state ends
          // and the scroll element is released in each case.
          this.isLoading.set(false);
          void scroll?.target.complete();
        }),
      )
      .subscribe({
        // An answer without items adds nothing but still updates the page numbers.
        next: ({ items = [], currentPage, totalPages }) => {
          this.currentPage.set(currentPage);
          this.totalPages.set(totalPages);
          this.documents.update((documents) => [...documents, ...items]);
        },
        error: (failure: unknown) => {
          // The documents loaded so far stay in the list, and the next loadData clears the mark.
          this.hasFailed.set(true);
          // Hands the failure to the global error handling without throwing it here.
          reportError(failure);
        },
      });
  }
}
