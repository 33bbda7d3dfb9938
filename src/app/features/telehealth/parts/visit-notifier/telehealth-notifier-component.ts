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
import { AppointmentActions } from '../../../home/appointments/appointment-actions';
import { GuestEntrance } from '../../guest/guest-entrance';
import { PatientTelehealthSessionService } from '../../visits/patient-telehealth-session-service';
import { TelehealthSessionStatus } from '../../visits/telehealth-session-status';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import { type Visit, VisitWatch } from './visit-watch';

/** Says over any page that the provider has started the visit, and leads there. Waved away, it stays as a small button. */
@Component({
  selector: 'kpt-telehealth-notifier',
  templateUrl: './telehealth-notifier-component.html',
  imports: [IonBackdrop, IonButton, IonIcon, IonSpinner, IonText, TranslatePipe],
  providers: [VisitWatch],
})
export class TelehealthNotifierComponent implements OnInit {
  private readonly visits = inject(VisitWatch);
  private readonly sessions = inject(PatientTelehealthSessionService);
  private readonly entrance = inject(GuestEntrance);
  private readonly actions = inject(AppointmentActions);
  private readonly overlays = inject(Overlays);
  private readonly browser = inject(EmbeddedBrowserService);
  private readonly translate = inject(TranslateService);
  private readonly logger = inject(AppLogger);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /** These three are a guest's. */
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
  /** Waits for its answer where the banner can't be seen. */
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
      // The menu hides all this from patients without video visits.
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
    // What opens only now hides the banner: a question takes its place. Not for a notice, which has no backdrop to tap and
    // is soon read. When a form closes by itself, the patient is told anew, without the warning that joining closes it.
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
      this.sessions.knownSessionId = null; // the lobby tells whoever comes back to it
    }
    this.getAvailableTelehealthSessions();
  }

  /** Also when the app comes back to the front: the line may have been given up meanwhile. */
  getAvailableTelehealthSessions(): void {
    this.visits.getAvailableTelehealthSessions();
    if (this.question() && this.browser.phoneWindow()) this.tell(); // iOS hides no window while the app is put away
  }

  protected readonly openTelehealth = exclusive(async () => {
    this.hideNotification(); // the way may lead through the check-in
    const session = this.visits.telehealthSession();
    if (!session) return;
    try {
      const latestId = () => this.visits.telehealthSession()?.id ?? session.id;
      await (this.isGuest() ? this.openAsGuest(session) : this.actions.openVisit(latestId));
    } catch (failure) {
      if (this.visits.isLinkRefused(failure)) return;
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

  /** Once, and not to somebody who is in a visit, or on the way there. */
  private showActiveSessionNotification({ id }: Visit): void {
    const isOnTheWay = this.openTelehealth.isRunning() || this.status() !== TelehealthSessionStatus.Init;
    if (isOnTheWay || this.isVisible() || id === this.sessions.knownSessionId) return;
    this.sessions.knownSessionId = id;
    this.visits.announcedSessionId = id;
    this.tell();
  }

  /** By a question where something covers the banner: somebody may write there for long. */
  private tell(): void {
    this.question()?.abort();
    this.question.set(null);
    const providerName = this.visits.telehealthSession()?.providerName ?? '';
    const sentence = (someone: string) =>
      this.translate.instant('telehealth.SOMEONE_STARTED_SESSION', { someone }) as string;
    const isCovered =
      overlaysOnScreen('ion-modal').length > 0 ||
      this.browser.phoneWindow() !== null ||
      this.element.closest('.ion-page-hidden') !== null; // by a page of photos
    this.isVisible.set(!isCovered);
    if (isCovered) void this.ask(sentence(providerName));
    else this.htmlMessage.set(sentence(toBold(providerName)));
  }

  /** The phone's own window makes room for it. Whoever stays finds the form there as it was. */
  private async ask(header: string): Promise<void> {
    const question = new AbortController();
    this.question.set(question);
    const form = this.browser.phoneWindow();
    const sentences = [
      ...(this.hasJoinFailed() ? ['telehealth.JOIN_FAILED'] : []),
      ...(form ? ['telehealth.JOIN_CLOSES_FORM'] : []),
    ];
    const options = {
      header,
      message: sentences.map((key) => this.translate.instant(key) as string).join(' '),
      backdropDismiss: false, // a tap beside it may be meant for what lies below
      buttons: [
        { text: 'telehealth.NOT_NOW', role: 'cancel' },
        { text: 'telehealth.JOIN_NOW', role: 'join' },
      ],
    };
    await form?.hide();
    const answer = await this.overlays.askAlert(options, question.signal);
    const isLatest = this.question() === question; // else `tell` has asked anew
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
