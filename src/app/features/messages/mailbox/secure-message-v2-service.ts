import { inject, Injectable } from '@angular/core';
import { filter, map, type Observable, switchMap, take, tap } from 'rxjs';
import type { PagedResult } from '../../../api/portal/paged-result';
import { SecureMessagingMailboxesApi } from '../../../api/secure-messaging/secure-messaging-mailboxes-api';
import { MessageLocation, type MailboxThreads, type ThreadSummary } from '../../../api/secure-messaging/thread';
import { type FlaggedThread, withThreadFlags } from '../../../api/secure-messaging/thread-flags';
import {
  compareThreadsByDrafted,
  compareThreadsByReceived,
  compareThreadsBySent,
} from '../../../api/secure-messaging/thread-order';
import { UntilSignOut } from '../../../core/session/until-sign-out';
import { UserContextService } from '../../../core/session/user-context-service';
import { type MailboxFolder, MESSAGES_PAGE_SIZE, TOTAL_PAGES_UNKNOWN } from '../mailbox-folder';

/** Keeps the mailbox's threads and the chosen folder while the patient is on other pages. */
@Injectable({ providedIn: 'root' })
export class SecureMessageV2Service {
  private readonly mailboxes = inject(SecureMessagingMailboxesApi);
  private readonly userContext = inject(UserContextService);

  /** The folder on screen. Each value reloads its list, even the same folder again. */
  readonly activeMode$ = new UntilSignOut<MailboxFolder | null>(() => null);
  /** @uncalled */
  currentFolderType: MessageLocation | null = null;
  /** By thread id; null until the mailbox is loaded. */
  private readonly threads = new UntilSignOut<Readonly<Record<string, FlaggedThread>> | null>(() => null);
  private readonly currentSummaries = new UntilSignOut<readonly FlaggedThread[] | null>(() => null);

  /** @uncalled */
  get allThreadSummaries(): Readonly<Record<string, FlaggedThread>> {
    return this.threads.value ?? {};
  }

  /** @uncalled */
  get currentThreadSummaries(): readonly FlaggedThread[] {
    return this.currentSummaries.value ?? [];
  }

  getCurrentMailboxId(): Observable<string> {
    return this.userContext.requiredPatientUid$;
  }

  getMailBoxThreads(): Observable<MailboxThreads> {
    return this.getCurrentMailboxId().pipe(
      switchMap((mailboxId) => this.mailboxes.v1SecureMessagingMailboxesMailboxIdThreadsGet(mailboxId)),
      tap(({ threads }) => {
        this.threads.next(withThreadFlags(threads ?? {}));
      }),
    );
  }

  /** Made on the phone: the practice would sort sent threads by the last message received. */
  getSentPage(page: number): Observable<PagedResult<ThreadSummary>> {
    return this.threadsIn(MessageLocation.Sent).pipe(
      map((threads) => ({
        items: threads.slice((page - 1) * MESSAGES_PAGE_SIZE, page * MESSAGES_PAGE_SIZE),
        currentPage: page,
        totalPages: Math.ceil(threads.length / MESSAGES_PAGE_SIZE) || TOTAL_PAGES_UNKNOWN,
      })),
    );
  }

  /** Makes a folder the current one, once the mailbox is loaded. @uncalled */
  loadThreadsByFolder(location: MessageLocation): Observable<null> {
    this.currentFolderType = location;
    return this.threadsIn(location).pipe(
      map((threads) => {
        this.currentSummaries.next(threads);
        return null;
      }),
    );
  }

  /** Emits only while `location` is the current folder. @uncalled */
  getCurrentThreadSummaries$(location: MessageLocation): Observable<readonly FlaggedThread[] | null> {
    return this.currentSummaries.pipe(filter(() => this.currentFolderType === location));
  }

  /** Answers once the mailbox is loaded. */
  private threadsIn(location: MessageLocation): Observable<FlaggedThread[]> {
    return this.threads.pipe(
      filter((threads) => threads !== null),
      take(1),
      map((threads) =>
        Object.values(threads)
          .filter(({ locations }) => locations?.includes(location))
          .sort(newestFirst(location)),
      ),
    );
  }
}

function newestFirst(location: MessageLocation): (a: ThreadSummary, b: ThreadSummary) => number {
  if (location === MessageLocation.Sent) return compareThreadsBySent;
  return location === MessageLocation.Draft ? compareThreadsByDrafted : compareThreadsByReceived;
}
