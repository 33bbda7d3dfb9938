import { DestroyRef, inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MeetingSessionStatusCode } from 'amazon-chime-sdk-js';
import { firstValueFrom } from 'rxjs';
import { Overlays } from '../../../../base/feedback/overlays';
import { wait } from '../../../../base/helpers/wait';
import { IdleService } from '../../../../core/idle/idle-service';
import { AppLogger } from '../../../../core/logging/app-logger';
import { clearMeetingEvents } from '../../visits/meeting-events';
import { PatientTelehealthSessionService } from '../../visits/patient-telehealth-session-service';
import { SignalStrengthMonitoringService } from '../../visits/signal-strength-monitoring-service';
import { TelehealthActions } from '../../visits/telehealth-actions';
import { TelehealthSessionStatus } from '../../visits/telehealth-session-status';
import type { TelehealthActiveSession } from '../../visits/telehealth-state';
import { TelehealthStore } from '../../visits/telehealth-store';
import { VisitNews } from '../../visits/visit-news';
import { RoomConnectionService } from '../connection/room-connection-service';
import { MobileStatusMessagesService } from '../messages/mobile-status-messages-service';
import { Visitor } from '../visitor/visitor';
import { SessionEndedComponent } from './session-ended-component';

/** How long the page shows why the visit ended, if no popup says it. The class `late` hides the first 700 ms. */
const readingMs = 3700;
/** How long to wait while telling the practice that the patient has left. It notices that by itself a little later. */
const unnoticedMs = 3000;

const statusesWithPopup: readonly TelehealthSessionStatus[] = [
  TelehealthSessionStatus.ForcedEnded,
  TelehealthSessionStatus.Kicked,
  TelehealthSessionStatus.Timeout,
];
/** The patient is in the meeting, or was when the phone closed the app. */
const statusesInMeeting: readonly TelehealthSessionStatus[] = [
  TelehealthSessionStatus.Started,
  TelehealthSessionStatus.Resuming,
];

/** Ends the visit on this phone, then takes a patient home and a guest to the sign-in page. */
@Injectable()
export class VisitEnd {
  private readonly sessions = inject(PatientTelehealthSessionService);
  private readonly connection = inject(RoomConnectionService);
  private readonly signalStrength = inject(SignalStrengthMonitoringService);
  private readonly messages = inject(MobileStatusMessagesService);
  private readonly overlays = inject(Overlays);
  private readonly idle = inject(IdleService);
  private readonly visitor = inject(Visitor);
  private readonly news = inject(VisitNews);
  private readonly destroyRef = inject(DestroyRef);
  private readonly store = inject(TelehealthStore);
  private readonly logger = inject(AppLogger);
  private disconnected = false;
  private readonly over = new AbortController();
  /** Aborted when the visit ends: closes all questions about it, even those still opening. */
  readonly signal = this.over.signal;
  /** Whether the provider has ever been in the visit. */
  hasProviderStarted = false;
  /** Whether the patient has agreed to leave the visit for another page than home. */
  isAgreed = false;
  /** Whether another page is on the screen already. */
  isPageLeft = false;

  /** Ends a visit that can't be joined, unless the patient has left it and may be in another. */
  giveUp(sessionId: string): void {
    if (this.disconnected) return;
    this.hasProviderStarted = false; // asks nothing: the visit may go on
    // A mailed link may name no visit. That is no failure: home shows the one that runs.
    if (sessionId) this.messages.showUnableToConnect();
    this.store.dispatch(TelehealthActions.LEAVE_MEETING());
  }

  /** Disconnects, says why, leads home, and asks how the visit went if it has taken place. */
  async endMeeting(
    sessionId: string,
    { status, chimeStatus }: TelehealthActiveSession,
    statusBefore: TelehealthSessionStatus,
  ): Promise<void> {
    this.over.abort();
    this.overlays.closeAllOverlays();
    this.followProvider(sessionId);
    const hasRead = this.untilReasonIsRead();
    // Whether the meeting has ended before the visit: the provider may still come.
    const isProviderLate =
      status === TelehealthSessionStatus.ForcedEnded &&
      statusBefore === TelehealthSessionStatus.Started &&
      !this.hasProviderStarted;
    let hadTrouble = false;
    try {
      await this.disconnect();
      await this.tellPractice(sessionId, chimeStatus);
      if (statusesWithPopup.includes(status))
        await this.showSessionEndedPopup({ sessionStatus: status, chimeStatus, isProviderLate });
      else await hasRead;
    } catch (failure) {
      this.logger.error('Error ending Telehealth session', failure);
      hadTrouble = true;
    }
    if (!this.isPageLeft) await this.visitor.goAway(hadTrouble);
    const hasTakenPlace = statusesInMeeting.includes(statusBefore) && this.hasProviderStarted;
    // A meeting that has stopped on this phone alone goes on: the patient may come back.
    const isOver = chimeStatus === MeetingSessionStatusCode.MeetingEnded || chimeStatus === undefined;
    if (hasTakenPlace && isOver) this.visitor.getFeedback(sessionId);
  }

  /** Camera and microphone are off afterwards. */
  async disconnect(): Promise<void> {
    if (this.disconnected) return;
    this.disconnected = true;
    this.sessions.room$.next(null);
    await this.connection.disconnect();
    clearMeetingEvents();
  }

  /** Lets home announce the visit again if its provider comes back while this page is still open. */
  private followProvider(sessionId: string): void {
    this.news
      .starts$(sessionId)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => {
        this.sessions.knownSessionId = null;
      });
  }

  private async tellPractice(sessionId: string, chimeStatus: number | undefined): Promise<void> {
    // A patient who has joined on another device hasn't left.
    const isElsewhere = chimeStatus === MeetingSessionStatusCode.AudioJoinedFromAnotherDevice;
    const isConnectionWeak = this.signalStrength.getCurrentSignalStrength().status === 'warning';
    const noticed = wait(unnoticedMs);
    if (isElsewhere || isConnectionWeak) await noticed;
    else await Promise.race([firstValueFrom(this.visitor.leaveSession(sessionId)), noticed]);
  }

  private async showSessionEndedPopup(why: Record<string, unknown>): Promise<void> {
    // Signs out an idle patient even on the visit's page: others may find the phone.
    this.idle.forceIdle = true;
    try {
      if (!(await this.idle.endPause())) {
        this.isPageLeft = true; // the sign-out shows the sign-in page
        return;
      }
      await this.overlays.presentNotice(
        () => Promise.resolve(SessionEndedComponent), // loaded with the visit: after an update its file may be gone
        why,
        { keyboardClose: false, animated: false },
      );
    } finally {
      this.idle.forceIdle = false;
    }
    await wait(200);
  }

  private async untilReasonIsRead(): Promise<void> {
    await Promise.resolve(); // lets the page and the meeting set the reason first
    if (this.messages.infoMessage()?.trim()) await wait(readingMs);
  }
}
