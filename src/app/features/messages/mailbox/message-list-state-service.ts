/*
 * Holds the pages of one folder and decides when to load them. After `follow`, a value of
 * `activeMode$` that names the folder marks it active and reloads it, and the page list then calls
 * the folder's `load` from `folderViews`. Scrolling asks for further pages through `loadData`.
 */
import { computed, DestroyRef, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { switchMap } from 'rxjs';
import type { ThreadSummary } from '../../../api/secure-messaging/thread';
import { pageList, type PageList } from '../../../shared/pages/page-list';
import { MESSAGES_PAGE_SIZE, TOTAL_PAGES_UNKNOWN } from '../mailbox-folder';
import { SecureMessageService } from '../secure-message-service';
import { folderViews, type ListedFolder, type ListedThread } from './folder-views';
import { SecureMessageV2Service } from './secure-message-v2-service';

/** The threads of one folder, loaded page by page while it is on screen. */
@Injectable()
export class MessageListStateService {
  private readonly mailbox = inject(SecureMessageV2Service);
  private readonly sources = { messages: inject(SecureMessageService), mailbox: this.mailbox };
  private readonly destroyRef = inject(DestroyRef);

  /**
   * The inbox is just a start value; `follow` sets the real folder.
   */
  readonly mode = signal<ListedFolder>('inbox');
  private readonly isActive = signal(false);
  /**
   * Reads `mode` when a page is requested, not when the list is made, so one list serves whichever
   * folder was set.
   */
  private readonly pages = pageList(this.isActive, (page) => folderViews[this.mode()].load(this.sources, page));
  readonly list: PageList<ListedThread> = {
    ...this.pages,
    // Replaced so that users of `list` also begin again after a failed page.
    loadMore: () => {
      this.loadData();
    },
  };
  readonly messageThreads = computed(() => this.pages.value()?.items ?? []);
  /** @uncalled */
  readonly pageSize = MESSAGES_PAGE_SIZE;
  /** @uncalled */
  readonly pageNumber = computed(() => this.pages.value()?.currentPage ?? 1);
  /** @uncalled */
  readonly totalPages = computed(() => this.pages.value()?.totalPages ?? TOTAL_PAGES_UNKNOWN);
  /**
   * Tells a folder that hasn't loaded from an empty one; `messageThreads` is empty for both.
   */
  readonly initialized = computed(() => this.pages.value() !== undefined);

  /** Loads the folder from its first page each time `activeMode$` names it. */
  follow(folder: ListedFolder): void {
    // Set before subscribing, because the first load may follow at once and needs the right
    // folder.
    this.mode.set(folder);
    this.mailbox
      .getCurrentMailboxId()
      .pipe(
        switchMap(() => this.mailbox.activeMode$),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe((active) => {
        this.isActive.set(active === folder);
        if (active === folder) this.reloadData();
      });
  }

  reloadData(): void {
    this.pages.refresh();
  }

  /** Loads the next page; after a failed one the first, since messages may have moved. */
  loadData(): void {
    // With ten per page, one new message pushes the tenth thread onto page 2, where it would show
    // up twice.
    if (this.pages.moreError()) this.reloadData();
    else this.pages.loadMore();
  }

  /** @uncalled */
  trackByThreadId(_: number, { id }: ThreadSummary): string {
    return id;
  }
}
