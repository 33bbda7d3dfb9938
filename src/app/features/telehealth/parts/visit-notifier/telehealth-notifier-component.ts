import {
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  input,
  type OnInit,
  signal,
  viewChild,
  ViewEncapsulation,
} from '@angular/core';
import { outputFromObservable, takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { IonBackdrop } from '@ionic/angular/ion-backdrop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { IonText } from '@ionic/angular/ion-text';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { calendarOutline, videocamOutline } from 'ionicons/icons';
import { filter, fromEvent, merge } from 'rxjs';
import { Overlays } from '../../../../base/feedback/overlays';
import { overlaysOnScreen } from '../../../../base/feedback/overlays-on-screen';
import { exclusive } from '../../../../base/helpers/exclusive';
import { toBold } from '../../../../base/helpers/to-bold';
import { onBackKey } from '../../../../base/native/back-key';
import { EmbeddedBrowserService } from '../../../../base/native/embedded-browser-service';
import { AppLogger } from '../../../../core/logging/app-logger';
import { isMissingPart } from '../../../../core/window/restart-offer';
import { AppointmentActions } from '../../../appointments/appointment-actions';
import { FeedbackService } from '../../../feedback/feedback-service';
import { PatientTelehealthSessionService } from '../../visits/patient-telehealth-session-service';
import { TelehealthSessionStatus } from '../../visits/telehealth-session-status';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import { GuestEntrance } from './guest-entrance';
import { type Visit, VisitWatch } from './visit-watch';

/** A banner over any page: the provider has started the visit. The patient joins, or shrinks it to a small button. */
@Component({
  selector: 'kpt-telehealth-notifier',
  templateUrl: './telehealth-notifier-component.html',
  styleUrl: './telehealth-notifier-component.css',
  encapsulation: ViewEncapsulation.None, // the styles also reach the header of the page below
  imports: [IonBackdrop, IonButton, IonIcon, IonSpinner, IonText, TranslatePipe],
  providers: [VisitWatch],
})
export class TelehealthNotifierComponent implements OnInit {
  private readonly visits = inject(VisitWatch);
  private readonly sessions = inject(PatientTelehealthSessionService);
  private readonly entrance = inject(GuestEntrance);
  private readonly actions = inject(AppointmentActions);
  private readonly feedback = inject(FeedbackService);
  private readonly overlays = inject(Overlays);
  private readonly browser = inject(EmbeddedBrowserService);
  private readonly translate = inject(TranslateService);
  private readonly logger = inject(AppLogger);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /** Only set for guests, as are the next two. */
  readonly practiceRoute = input('');
  readonly linkId = input('');
  readonly guestId = input('');
  readonly linkInvalid = outputFromObservable(this.visits.linkRefused$);

  private readonly isGuest = computed(() => this.guestId() !== '');
  private readonly status = inject(TelehealthStore).selectSignal(TelehealthSelectors.status);
  protected readonly isVisible = signal(false);
  protected readonly showTelehealthActionBar = computed(
    () => !this.isVisible() && this.visits.telehealthSession() !== null,
  );
  protected readonly hasJoinFailed = signal(false);
  protected readonly htmlMessage = signal('');
  private readonly banner = viewChild<ElementRef<HTMLElement>>('banner');
  /** The open question, which stands in for the banner where something covers it. */
  private readonly question = signal<AbortController | null>(null);
  protected readonly icons = { calendarOutline, videocamOutline };

  constructor() {
    effect((onCleanup) => {
      const banner = this.banner()?.nativeElement;
      if (!banner) return;
      const { activeElement } = document;
      banner.focus();
      onCleanup(() => {
        if (activeElement instanceof HTMLElement) activeElement.focus();
      });
    });
    onBackKey('visitNotice', (next) => {
      // No height: the menu hides the banner from patients without video visits.
      if (this.banner()?.nativeElement.offsetHeight) this.hideNotification();
      else next();
    });
    this.visits.started$.pipe(takeUntilDestroyed()).subscribe((visit) => {
      this.showActiveSessionNotification(visit);
    });
    this.visits.ended$.pipe(takeUntilDestroyed()).subscribe(() => {
      this.sessions.knownSessionId = null;
      this.question()?.abort();
      this.hideNotification();
    });
    // Tells the patient again when a modal or a form covers the banner, or when a form has closed by itself.
    // Full-screen notices, which have no backdrop to tap, are soon read and don't count.
    merge(
      fromEvent(document, 'ionModalDidPresent').pipe(
        filter(({ target }) => (target as HTMLIonModalElement).backdropDismiss),
      ),
      toObservable(this.browser.phoneWindow),
    )
      .pipe(
        filter(() => this.isVisible() || this.question() !== null),
        takeUntilDestroyed(),
      )
      .subscribe(() => {
        this.tell();
      });
    inject(DestroyRef).onDestroy(() => this.question()?.abort());
  }

  ngOnInit(): void {
    if (this.isGuest()) {
      this.visits.linkId = this.linkId();
      this.sessions.knownSessionId = null; // announces the visit again to a guest who comes back to the lobby
    }
    this.getAvailableTelehealthSessions();
  }

  /** Looks for a running visit, also when the app comes back to the front. */
  getAvailableTelehealthSessions(): void {
    this.visits.getAvailableTelehealthSessions();
    // asks again, which hides an open form: in the background, iOS hasn't hidden it
    if (this.question() && this.browser.phoneWindow()) this.tell();
  }

  protected readonly openTelehealth = exclusive(async () => {
    this.hideNotification(); // the banner would cover the check-in, which may open first
    this.feedback.showFeedback$.next({ show: false }); // the visit would wait for the patient's answer
    const session = this.visits.telehealthSession();
    if (!session) return;
    try {
      const latestId = () => this.visits.telehealthSession()?.id ?? session.id;
      await (this.isGuest() ? this.openAsGuest(session) : this.actions.openVisit(latestId));
    } catch (failure) {
      if (this.visits.isLinkRefused(failure)) return;
      if (isMissingPart(failure)) throw failure;
      this.logger.error('Error opening a visit', failure);
      if (!this.visits.telehealthSession()) return;
      this.hasJoinFailed.set(true);
      this.tell();
    }
  });

  protected hideNotification(): void {
    this.isVisible.set(false);
    this.hasJoinFailed.set(false);
  }

  /** Announces a visit once, and not to a patient who is in a visit or about to join one. */
  private showActiveSessionNotification({ id }: Visit): void {
    const isOnTheWay = this.openTelehealth.isRunning() || this.status() !== TelehealthSessionStatus.Init;
    if (isOnTheWay || id === this.sessions.knownSessionId) return;
    this.sessions.knownSessionId = id;
    this.visits.announcedSessionId = id;
    this.hasJoinFailed.set(false); // that was another visit
    this.tell();
  }

  /** Shows the banner, or asks over what covers it, where the patient may be busy for long. */
  private tell(): void {
    this.question()?.abort();
    this.question.set(null);
    const providerName =
      this.visits.telehealthSession()?.providerName || (this.translate.instant('telehealth.YOUR_PROVIDER') as string);
    const sentence = (someone: string) =>
      this.translate.instant('telehealth.SOMEONE_STARTED_SESSION', { someone }) as string;
    const isCovered =
      overlaysOnScreen('ion-modal').length > 0 ||
      this.browser.phoneWindow() !== null ||
      this.element.closest('.ion-page-hidden') !== null; // covered by a page of photos
    this.isVisible.set(!isCovered);
    if (isCovered) void this.ask(sentence(providerName));
    else this.htmlMessage.set(sentence(toBold(providerName)));
  }

  /** Asks whether to join. Hides a form in the phone's own window meanwhile, and brings it back as it was. */
  private async ask(header: string): Promise<void> {
    const question = new AbortController();
    this.question.set(question);
    const form = this.browser.phoneWindow();
    const sentences = [
      ...(this.hasJoinFailed() ? ['telehealth.JOIN_FAILED'] : []),
      ...(form || this.browser.isPageInUse ? ['telehealth.JOIN_CLOSES_FORM'] : []),
    ];
    const options = {
      header,
      message: sentences.map((key) => this.translate.instant(key) as string).join(' '),
      backdropDismiss: false, // a tap beside the question may be meant for the page below
      buttons: [
        { text: 'telehealth.NOT_NOW', role: 'cancel' },
        { text: 'telehealth.JOIN_NOW', role: 'join' },
      ],
    };
    await form?.hide();
    const answer = await this.overlays.askAlert(options, question.signal);
    const isLatest = this.question() === question; // `tell` may have asked again
    if (isLatest) {
      this.question.set(null);
      this.hideNotification();
      if (answer === 'join') await this.browser.leaveFor(() => this.openTelehealth());
    }
    await form?.show();
  }

  private async openAsGuest(visit: Visit): Promise<void> {
    const [guestId, linkId, practiceRoute] = [this.guestId(), this.linkId(), this.practiceRoute()];
    const { providerName } = visit;
    const isRunning = await this.entrance.enter({ guestId, linkId, practiceRoute, providerName });
    if (!isRunning) this.visits.handleTelehealthSessionEnded(visit);
  }
}
