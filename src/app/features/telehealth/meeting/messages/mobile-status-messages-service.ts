/*
 * Turns meeting events into messages for the patient. After init(), each event goes from
 * meetingEventSubject to handle(), which translates the texts and stores them through the
 * inherited setters; the screen follows the inherited signals. A warning outranks information, so
 * a lost connection clears the warning before it gives its reason. Events without a case leave the
 * messages as they are.
 */
import { DestroyRef, inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslateService } from '@ngx-translate/core';
import { MeetingSessionStatusCode } from 'amazon-chime-sdk-js';
import { filter, Subscription } from 'rxjs';
import { secondsToMs } from '../../../../base/helpers/date-helpers';
import { type MeetingEvent, MeetingEventName, meetingEventSubject } from '../../visits/meeting-events';
import { StatusMessagesService } from './status-messages-service';

/** The ends that a notice explains. */
const explainedEnds: readonly unknown[] = [
  MeetingSessionStatusCode.MeetingEnded,
  MeetingSessionStatusCode.AudioJoinedFromAnotherDevice,
  MeetingSessionStatusCode.AudioAttendeeRemoved,
];

const noticeMs = secondsToMs(3);

/** Tells the patient in plain words what happens in the meeting. Each visit provides its own. */
@Injectable()
export class MobileStatusMessagesService extends StatusMessagesService {
  private readonly translate = inject(TranslateService);
  private readonly destroyRef = inject(DestroyRef);
  /**
   * EMPTY is already closed, so the first init() passes its check without a special case for "not
   * yet subscribed".
   */
  private listening = Subscription.EMPTY;

  /** Follows the meeting's events, beginning with the last one. */
  init(): void {
    // A second subscription would handle each event twice, so a repeated call does nothing while
    // the first one is open.
    if (!this.listening.closed) return;
    this.listening = meetingEventSubject
      .pipe(
        filter((event) => event !== null),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe((event) => {
        this.handle(event);
      });
  }

  /** Shows only the logo until the next screen comes. */
  showDefaultLoadingPage(): void {
    // A warning left in place would outrank the blank message and keep the logo page from showing.
    this.clearWarningMessage();
    this.setInfoMessage(' ');
  }

  /**
   * The text also holds against a later Left: thank() doesn't replace a message that has words.
   */
  showUnableToConnect(): void {
    this.inform('UNABLE_CONNECT_SESSION', 'SORRY_LOST_CONNECTION');
  }

  private handle({ eventName, ['chimeStatusCode']: statusCode }: MeetingEvent): void {
    switch (eventName) {
      case MeetingEventName.meetingStartFailed:
        this.showUnableToConnect();
        break;
      case MeetingEventName.reconnectTimeout:
        this.isReconnecting.set(false);
        this.clearWarningMessage();
        this.inform('CONNECTION_LOST', 'RETURNING_ZUNA');
        break;
      // "meetingFailed" isn't among these: the library reports it only after it has given up.
      case MeetingEventName.ConnectionHealthReconnect:
      case MeetingEventName.audioVideoReconnecting:
        // While this is set, VisitNotices holds back its own requests to wait, which would
        // otherwise replace the warning below. That warning gets no time limit, so it stays until
        // another event clears or replaces it.
        this.isReconnecting.set(true);
        this.setWarningMessage(this.text('RECONNECT_TO_PROVIDER'), true);
        break;
      case MeetingEventName.providerUnmuteLocalAudio:
        this.setWarningMessage(this.text('PROVIDER_UNMUTED_YOU'), false, noticeMs);
        break;
      case MeetingEventName.providerMuteLocalAudio:
        this.setWarningMessage(this.text('YOU_BEEN_MUTED'), false, noticeMs);
        break;
      case MeetingEventName.meetingReconnected:
        this.isReconnecting.set(false);
        this.clearWarningMessage();
        // Information stored earlier would come back into view as soon as the warning above it is
        // cleared.
        this.clearInfoMessage();
        break;
      case MeetingEventName.audioVideoDidStop:
        // Without a code there is no reason to give, so the present messages stay.
        if (statusCode !== undefined) this.explainStop(statusCode);
        break;
    }
  }

  /**
   * Chooses by status code: Left gives thanks, a code in explainedEnds gives the page without
   * words, and any other code, such as TaskFailed, says that the connection is lost.
   */
  private explainStop(statusCode: unknown): void {
    this.clearWarningMessage();
    if (statusCode === MeetingSessionStatusCode.Left) this.thank();
    else if (explainedEnds.includes(statusCode)) this.showDefaultLoadingPage();
    else this.inform('CONNECTION_LOST', 'RETURNING_ZUNA');
  }

  /** Thanks the patient, unless a message already says what went wrong. */
  private thank(): void {
    // Trimming makes the single blank of the loading page count as no words, so the thanks may
    // replace it, while "unable to connect" stays.
    if (!this.infoMessage()?.trim()) this.inform('THANK_YOU_FOR_ATTENDING', 'YOU_WILL_BE_BROUGHT');
  }

  private inform(message: string, description: string): void {
    this.setInfoMessage(this.text(message), this.text(description));
  }

  /**
   * The lookup is immediate and its result is stored as plain text, so a message already shown
   * keeps its language.
   */
  private text(key: string): string {
    return this.translate.instant(`telehealth.popups.${key}`) as string;
  }
}
