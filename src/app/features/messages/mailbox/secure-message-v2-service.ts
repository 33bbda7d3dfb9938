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

/** What stays of a mailbox between two visits of its page: the folder on screen, and every thread. */
@Injectable({ providedIn: 'root' })
export class SecureMessageV2Service {
  private readonly mailboxes = inject(SecureMessagingMailboxesApi);
  private readonly userContext = inject(UserContextService);
  private readonly pagination = inject(ThreadPaginationService);

  /** The folder on screen. Its list begins anew each time it is named here. */
  readonly activeMode$ = new BehaviorSubject<MailboxFolder | null>(null);
  currentFolderType: MessageLocation | null = null;
  /** Nothing until the practice has answered. */
  private readonly threads = new BehaviorSubject<Readonly<Record<string, FlaggedThread>> | null>(null);
  private readonly currentSummaries = new BehaviorSubject<readonly FlaggedThread[] | null>(null);
  private mailboxId: string | null = null;

  get allThreadSummaries(): Readonly<Record<string, FlaggedThread>> {
    return this.threads.value ?? {};
  }

  get currentThreadSummaries(): readonly FlaggedThread[] {
    return this.currentSummaries.value ?? [];
  }

  /** Answers once what is kept belongs to who is signed in: the next patient on this phone begins with nothing. */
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
        this.threads.next(withThreadFlags(threads));
      }),
    );
  }

  /** Makes a folder the current one, from the threads that are known; the first time it waits for them. */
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

  /** Silent while another folder is the current one. */
  getCurrentThreadSummaries$(location: MessageLocation): Observable<readonly FlaggedThread[] | null> {
    return this.currentSummaries.pipe(filter(() => this.currentFolderType === location));
  }

  /** Cut on the phone: the practice sorts sent threads by what came in last. */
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
