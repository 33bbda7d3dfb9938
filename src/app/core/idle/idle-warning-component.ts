import { Component, computed, DestroyRef, ElementRef, inject, input, type OnInit, viewChild } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { TranslatePipe } from '@ngx-translate/core';
import { interval, map, type Observable } from 'rxjs';
import { focusControl } from '../../base/feedback/focus-keeper';
import { NoticeComponent } from '../../base/feedback/notice-component';
import { DurationPipe } from '../../base/helpers/duration-pipe';
import { appRoutePaths } from '../routes/app-route-paths';
import { AuthService } from '../session/auth-service';

/** Asks whether the patient is still there, and counts down the last seconds of the session. */
@Component({
  selector: 'kpt-idle',
  imports: [DurationPipe, IonButton, NoticeComponent, TranslatePipe],
  template: `
    <!-- Read out once, when it appears; the timer inside stays silent. -->
    <kpt-notice
      role="alert"
      icon="/assets/icons/exclamination-yellow.svg"
      [header]="'idle.HEADS_UP' | translate"
      [heading]="'idle.ARE_YOU_STILL_THERE' | translate"
    >
      <p role="timer">{{ 'idle.SESSION_EXPIRE' | translate: { seconds: seconds() | duration: 'second' } }}</p>
      <ion-button fill="clear" (click)="clearUserSession()">
        {{ (isOnAccountSetup() ? 'idle.CANCEL_SESSION' : 'app.LOG_OUT') | translate }}
      </ion-button>
      <ion-button #stay (click)="staySignedIn()">
        {{ (isOnAccountSetup() ? 'idle.COUNTINUE_SESSION' : 'idle.STAY_SIGNED_IN') | translate }}
      </ion-button>
    </kpt-notice>
  `,
})
export class IdleWarningComponent implements OnInit {
  readonly currentUrl = input.required<string>();
  /** When the session ends, in milliseconds since 1970. */
  readonly expiry = input.required<number>();
  readonly signedOut$ = input.required<Observable<void>>();

  private readonly stay = viewChild.required<unknown, ElementRef<HTMLElement>>('stay', { read: ElementRef });
  private readonly auth = inject(AuthService);
  private readonly overlay = inject(IonModalToken);
  private readonly destroyRef = inject(DestroyRef);
  private readonly now = toSignal(interval(1000).pipe(map(() => Date.now())), { initialValue: Date.now() });
  protected readonly seconds = computed(() => Math.max(0, Math.round((this.expiry() - this.now()) / 1000)));
  protected readonly isOnAccountSetup = computed(() => this.currentUrl() === appRoutePaths.accountSetup);

  constructor() {
    // Makes one press enough: it takes nearly all of the time to read the warning out.
    this.overlay.addEventListener('ionModalDidPresent', () => {
      focusControl(this.stay().nativeElement);
    });
  }

  ngOnInit(): void {
    this.signedOut$()
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => void this.overlay.dismiss());
  }

  protected async clearUserSession(): Promise<void> {
    await this.staySignedIn(); // ends the countdown, which could sign out a second time
    await this.auth.logOut();
  }

  protected async staySignedIn(): Promise<void> {
    await this.overlay.dismiss({ dismissed: true });
  }
}
