import { inject, Injectable } from '@angular/core';
import { BehaviorSubject, filter, map, type Observable, switchMap, take, tap } from 'rxjs';
import { SecureMessagingMailboxesApi } from '../../../api/secure-messaging/secure-messaging-mailboxes-api';
import { MessageLocation, type MailboxThreads, type ThreadSummary } from '../../../api/secure-messaging/thread';
import { type FlaggedThread, withThreadFlags } from '../../../api/secure-messaging/thread-flags';
import {
  compareThreadsByDrafted,
  compareThreadsByReceived,
  compareThreadsBySent,
} from '../../../api/secure-messaging/thread-order';
import { UserContextService } from '../../../core/session/user-context-service';
import type { MailboxFolder } from '../mailbox-folder';
import { type PaginatedThreadSummaries, ThreadPaginationService } from './thread-pagination-service';

/** Keeps the mailbox's threads and the chosen folder while the patient is on other pages. */
@Injectable({ providedIn: 'root' })
export class SecureMessageV2Service {
  private readonly mailboxes = inject(SecureMessagingMailboxesApi);
  private readonly userContext = inject(UserContextService);
  private readonly pagination = inject(ThreadPaginationService);

  /** The folder on screen. Each value reloads its list, even the same folder again. */
  readonly activeMode$ = new BehaviorSubject<MailboxFolder | null>(null);
  currentFolderType: MessageLocation | null = null;
  /** By thread id; null until the mailbox is loaded. */
  private readonly threads = new BehaviorSubject<Readonly<Record<string, FlaggedThread>> | null>(null);
  private readonly currentSummaries = new BehaviorSubject<readonly FlaggedThread[] | null>(null);
  private mailboxId: string | null = null;

  get allThreadSummaries(): Readonly<Record<string, FlaggedThread>> {
    return this.threads.value ?? {};
  }

  get currentThreadSummaries(): readonly FlaggedThread[] {
    return this.currentSummaries.value ?? [];
  }

  /** Answers after dropping what was kept of another patient's mailbox. */
  getCurrentMailboxId(): Observable<string> {
    return this.userContext.requiredPatientUid$.pipe(
      tap((mailboxId) => {
        if (mailboxId === this.mailboxId) return;
        this.mailboxId = mailboxId;
        for (const kept of [this.activeMode$, this.threads, this.currentSummaries]) kept.next(null);
      }),
    );
  }

  getMailBoxThreads(): Observable<MailboxThreads> {
    return this.getCurrentMailboxId().pipe(
      switchMap((mailboxId) => this.mailboxes.v1SecureMessagingMailboxesMailboxIdThreadsGet(mailboxId)),
      tap(({ threads }) => {
        this.threads.next(withThreadFlags(threads ?? {}));
      }),
    );
  }

  /** Makes a folder the current one, once the mailbox is loaded. */
  loadThreadsByFolder(location: MessageLocation): Observable<null> {
    this.currentFolderType = location;
    return this.threads.pipe(
      filter((threads) => threads !== null),
      take(1),
      map((threads) => {
        const inFolder = Object.values(threads).filter(({ locations }) => locations?.includes(location));
        this.currentSummaries.next(inFolder.sort(newestFirst(location)));
        return null;
      }),
    );
  }

  /** Emits only while `location` is the current folder. */
  getCurrentThreadSummaries$(location: MessageLocation): Observable<readonly FlaggedThread[] | null> {
    return this.currentSummaries.pipe(filter(() => this.currentFolderType === location));
  }

  /** Made on the phone: the practice would sort sent threads by the last message received. */
  getSentPage(page: number): Observable<PaginatedThreadSummaries & { items: ThreadSummary[] }> {
    return this.loadThreadsByFolder(MessageLocation.Sent).pipe(
      switchMap(() => this.getCurrentThreadSummaries$(MessageLocation.Sent)),
      take(1),
      map((threads) => {
        this.pagination.setPage(page);
        return this.pagination.calculateThreadSummariesAndPageInfo(threads ?? []);
      }),
    );
  }
}

function newestFirst(location: MessageLocation): (a: ThreadSummary, b: ThreadSummary) => number {
  if (location === MessageLocation.Sent) return compareThreadsBySent;
  return location === MessageLocation.Draft ? compareThreadsByDrafted : compareThreadsByReceived;
}
