import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { defer, delay, map, merge, type Observable, switchMap, take, tap } from 'rxjs';
import { retryEvent } from '../../visits/lost-answers';
import { TelehealthActions } from '../../visits/telehealth-actions';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import { RoomConnectionService } from '../connection/room-connection-service';
import { MobileStatusMessagesService } from '../messages/mobile-status-messages-service';
import { MeetingPageLock } from '../page/meeting-page-lock';
import { untilVisitEnds } from '../until-visit-ends';
import { VisitNews } from '../visit-news';
import { Visitor } from '../visitor';

/** Asks to join, and joins. Both streams end without a value if the visit ends first. */
@Injectable()
export class WayIn {
  private readonly visitor = inject(Visitor);
  private readonly news = inject(VisitNews);
  private readonly connection = inject(RoomConnectionService);
  private readonly messages = inject(MobileStatusMessagesService);
  private readonly translate = inject(TranslateService);
  private readonly lock = inject(MeetingPageLock);
  private readonly store = inject(TelehealthStore);
  private readonly room = this.store.selectSignal(TelehealthSelectors.activeSession);

  /** Asks the provider, who answers through the hub. The practice's own answer may come later, or get lost. */
  showRequestToJoin(): Observable<unknown> {
    const request$ = defer(() => this.visitor.sendRequestJoinSession(this.room().sessionId)).pipe(retryEvent());
    const arrival$ = merge(request$, this.news.answered$).pipe(
      take(1),
      tap(() => {
        this.informAboutProvider('WAITING_FOR');
        this.store.dispatch(TelehealthActions.WAITING()); // last, since the provider's answer may be there already
      }),
    );
    return this.lock.during(arrival$.pipe(untilVisitEnds(this.store)));
  }

  /** Joins the meeting. A patient from the waiting room hears nobody until the provider has started. */
  processJoiningSession(isWaitingRoom: boolean): Observable<unknown> {
    const join$ = defer(() => {
      this.messages.clearAllMessages();
      if (!isWaitingRoom) {
        this.informAboutProvider('CONNECTING_YOU_TO');
        this.store.dispatch(TelehealthActions.PROVIDER_STARTED_SESSION({ providerStarted: true }));
      }
      this.store.dispatch(TelehealthActions.CONNECTING(this.room()));
      return this.visitor.joinSession(this.room().sessionId);
    }).pipe(
      switchMap((answer) => this.connection.connectToRoom(answer, !isWaitingRoom).then(() => answer)),
      delay(200),
      switchMap((answer) => this.visitor.reportStart(answer).pipe(map(() => answer))),
      tap((answer) => {
        this.store.dispatch(TelehealthActions.START_MEETING(answer));
        this.messages.clearInfoMessage();
      }),
    );
    return this.lock.during(join$.pipe(untilVisitEnds(this.store)));
  }

  private informAboutProvider(text: string): void {
    const wordsFor = (key: string, values?: object) =>
      this.translate.instant(`telehealth.popups.${key}`, values) as string;
    const someone = this.room().providerName || wordsFor('YOUR_PROVIDER');
    this.messages.setInfoMessage(wordsFor(text, { someone }));
  }
}
