import { DestroyRef, inject, Injectable } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { Capacitor } from '@capacitor/core';
import { TranslateService } from '@ngx-translate/core';
import { debounce, distinctUntilChanged, filter, map, type Observable, of, pairwise, timer } from 'rxjs';
import { appReturns$ } from '../../../../base/helpers/app-returns';
import { MeetingEventName, meetingEventSubject } from '../../visits/meeting-events';
import { TelehealthSessionStatus } from '../../visits/telehealth-session-status';
import type { TelehealthState } from '../../visits/telehealth-state';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import { MeetingControls } from '../controls/meeting-controls';
import { MeetingLayout } from '../controls/meeting-layout';
import { MobileStatusMessagesService } from './mobile-status-messages-service';

const noticeMs = 3000;
const hintMs = 8000;

/**
 * Whether this person is in a visit without its provider, who has left it or dropped out. It goes on for patients who
 * came through the waiting room, and for whoever is let in meanwhile.
 */
function isProviderAway({ activeSession, waitRoom, participants }: TelehealthState): boolean {
  const isIn = activeSession.status === TelehealthSessionStatus.Started && waitRoom.providerStarted;
  return isIn && !participants.data.some(({ type }) => type === 'Provider');
}

/** Tells patients where they are: waiting, in the visit, waiting again, or out of it. */
@Injectable()
export class VisitNotices {
  private readonly messages = inject(MobileStatusMessagesService);
  private readonly controls = inject(MeetingControls);
  private readonly layout = inject(MeetingLayout);
  private readonly translate = inject(TranslateService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly store = inject(TelehealthStore);
  private readonly hint$ = toObservable(this.controls.hint);
  /** Whether the patient is asked to wait for a provider who is away. */
  private isWaitingAgain = false;

  init(): void {
    const reconnected$ = meetingEventSubject.pipe(
      filter((event) => event?.eventName === MeetingEventName.meetingReconnected),
    );
    this.follow(reconnected$, () => {
      if (this.layout.isWaitingRoom() || this.isWaitingAgain) this.askToWait();
    });
    this.follow(this.store.select(TelehealthSelectors.activeSession), ({ status }) => {
      this.onActiveSessionChanged(status);
    });
    // Keeps the hint in step with the buttons: a patient who taps the first one again would be muted.
    this.follow(this.hint$.pipe(pairwise()), ([hint]) => {
      if (hint && this.messages.warningMessage() === this.text(hint)) this.sayThatVisitBegins();
    });
    this.follow(appReturns$, () => {
      this.remindMuted();
    });
    const isProviderAway$ = this.store.select(TelehealthSelectors.state).pipe(
      map(isProviderAway),
      distinctUntilChanged(),
      debounce((isAway) => (isAway ? timer(noticeMs) : of(null))), // leaves time to read the visit's first notice
    );
    this.follow(isProviderAway$, (isAway) => {
      this.onProviderLeftOrCame(isAway);
    });
  }

  /** Takes the place of the waiting room's message, but not of the one that says that the connection is lost. */
  sayThatVisitBegins(): void {
    if (this.messages.isReconnecting()) return;
    const hint = this.controls.hint();
    // Only the app turns the camera off when the patient leaves it.
    const notice = Capacitor.isNativePlatform() ? 'HEADS_UP_NAVIGATION_AWAY' : 'HEADS_UP_IN_VISIT';
    this.messages.setWarningMessage(this.text(hint ?? notice), false, hint ? hintMs : noticeMs);
  }

  askToWait(): void {
    if (this.messages.isReconnecting()) return; // asks once the connection is back
    this.messages.setWarningMessage(this.text(this.isWaitingAgain ? 'PROVIDER_AWAY' : 'WELCOME_YOUR_PROVIDER'));
  }

  /** Tells patients who come back how to be heard: leaving the app mutes them, or the visit has begun meanwhile. */
  private remindMuted(): void {
    const hint = this.controls.hint();
    if (!hint || hint === 'TURN_ON_CAMERA' || !this.layout.isInMeeting()) return;
    const message = this.messages.currentStatusMessage()?.message;
    if (!message || message === this.text(hint)) this.sayThatVisitBegins();
  }

  /** Asks the patient to wait again until the provider is back. */
  private onProviderLeftOrCame(isAway: boolean): void {
    if (this.isWaitingAgain) this.messages.clearWarningMessage();
    this.isWaitingAgain = isAway;
    if (isAway) this.askToWait();
  }

  private onActiveSessionChanged(status: TelehealthSessionStatus): void {
    this.messages.clearWarningMessage();
    switch (status) {
      case TelehealthSessionStatus.Denied:
        this.messages.setInfoMessage(this.text('ACCESS_DENIED'), this.text('SORRY_YOU_WERE_DENIED'));
        break;
      case TelehealthSessionStatus.ForcedEnded:
      case TelehealthSessionStatus.Kicked:
        this.messages.showDefaultLoadingPage();
        break;
      case TelehealthSessionStatus.Timeout:
        this.messages.setInfoMessage(this.text('THANK_YOU_FOR_ATTENDING'), this.text('YOU_WILL_BE_BROUGHT'));
        break;
    }
  }

  private follow<T>(stream$: Observable<T>, react: (value: T) => void): void {
    stream$.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(react);
  }

  private text(key: string): string {
    return this.translate.instant(`telehealth.popups.${key}`) as string;
  }
}
