/*
 * Loads the current terms when created and keeps their uid and address in signals that drive the
 * template. Accepting sends that uid, stores the consent, goes to the dashboard and closes the
 * modal, in this order. Declining signs out and then closes it. While the document is open in the
 * embedded browser, `ForeignForm` is told so.
 */
import { Component, DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { TranslatePipe } from '@ngx-translate/core';
import { switchMap } from 'rxjs';
import { LoadFailedComponent } from '../../base/feedback/load-failed-component';
import { NoticeComponent } from '../../base/feedback/notice-component';
import { tellFailure } from '../../base/feedback/tell-failure';
import { withLoader } from '../../base/feedback/with-loader';
import { EmbeddedBrowserService } from '../../base/native/embedded-browser-service';
import { Detour } from '../guards/detour';
import { AppLogger } from '../logging/app-logger';
import { appRoutePaths } from '../routes/app-route-paths';
import { AuthService } from '../session/auth-service';
import { ForeignForm } from '../session/foreign-form';
import { StorageHelper } from '../storage/storage-helper';
import { AcceptTermsOfUseService } from './accept-terms-of-use-service';

/** Shows the terms of use to new patients, and again after a change. People who don't accept them are signed out. */
@Component({
  selector: 'kpt-accept-terms-use',
  imports: [IonButton, LoadFailedComponent, NoticeComponent, TranslatePipe],
  template: `
    <kpt-notice
      [header]="'termsOfUse.TERMS_OF_USE' | translate"
      [heading]="'termsOfUse.UPDATED_TERMS_OF_USE' | translate"
    >
      @if (hasFailed()) {
        <kpt-load-failed [text]="'termsOfUse.LOAD_FAILED' | translate" (again)="load()" />
      } @else {
        <p>
          {{ 'termsOfUse.REVISED' | translate }}
          <a [href]="termsOfUseUrl()" (click)="navigateTermsofUse($event)">{{
            'termsOfUse.TERMS_OF_USE' | translate
          }}</a>.
        </p>
        <p class="muted">{{ 'termsOfUse.DESCRIPTION' | translate }}</p>
      }
      <ion-button expand="block" [disabled]="!acceptTermsOfUseUid()" (click)="acceptTermsofUse()">
        {{ 'app.ACCEPT' | translate }}
      </ion-button>
      <ion-button expand="block" fill="clear" (click)="declineTermsofUse()">{{ 'app.DECLINE' | translate }}</ion-button>
    </kpt-notice>
  `,
})
export class AcceptTermsOfUseComponent {
  private readonly terms = inject(AcceptTermsOfUseService);
  private readonly auth = inject(AuthService);
  private readonly browser = inject(EmbeddedBrowserService);
  private readonly foreignForm = inject(ForeignForm);
  private readonly logger = inject(AppLogger);
  private readonly storage = inject(StorageHelper);
  private readonly detour = inject(Detour);
  private readonly overlay = inject(IonModalToken);
  private readonly destroyRef = inject(DestroyRef);

  protected readonly termsOfUseUrl = signal('');
  /**
   * Empty until the terms have loaded, which keeps the accept button disabled. It is set together
   * with the address, so the uid that is accepted belongs to the document that is linked.
   */
  protected readonly acceptTermsOfUseUid = signal('');

  /**
   * Swaps the text and its link for the retry notice. The two buttons below stay, so people can
   * still decline when loading fails.
   */
  protected readonly hasFailed = signal(false);

  constructor() {
    this.load();
  }

  /**
   * Runs at the start and again from the retry button. Clearing the flag first hides the old
   * failure while the new request is under way.
   */
  protected load(): void {
    this.hasFailed.set(false);
    this.terms.getAcceptTerms().subscribe({
      next: ({ uid, contentLink }) => {
        this.acceptTermsOfUseUid.set(uid);
        this.termsOfUseUrl.set(contentLink);
      },
      error: (failure: unknown) => {
        this.hasFailed.set(true);
        this.logger.error(failure);
      },
    });
  }

  /**
   * The link keeps a real `href`, so its default action must be stopped, or the page itself would
   * leave the app for the document. Before the terms have loaded, a click does nothing.
   */
  protected navigateTermsofUse(click: Event): void {
    click.preventDefault();
    if (!this.termsOfUseUrl()) return;
    // gives more time before the sign-out, since touches inside the document's frame can't be seen
    this.foreignForm.isOpen$.next(true);
    this.browser
      .create(this.termsOfUseUrl(), { toolbarColor: '#41c2d2', toolbarTextColor: '#fafafa' })
      .exit$.subscribe(() => {
        // Takes back the extra time as soon as the browser reports that it was closed.
        this.foreignForm.isOpen$.next(false);
      });
  }

  /**
   * Each step waits for the one before: if the server refuses, nothing is stored, and the notice
   * stays open with its uid, so people can try again.
   */
  protected acceptTermsofUse(): void {
    this.terms
      .acceptTermsOfUse(this.acceptTermsOfUseUid())
      .pipe(
        switchMap(() => this.storage.store(StorageHelper.termsAccepted, true)), // `AuthorizedGuard` reads it
        withLoader(),
        takeUntilDestroyed(this.destroyRef), // a late answer must not count for the next person
      )
      .subscribe({
        next: () => {
          // Reached only after the consent is stored; navigating earlier would let the guard read
          // the old value.
          this.detour.sendTo(appRoutePaths.dashboard);
          void this.overlay.dismiss();
        },
        error: tellFailure,
      });
  }

  /**
   * The modal stays until the sign-out has ended. If that fails, `dismiss` isn't reached and the
   * notice remains, so nobody gets past it by declining.
   */
  protected async declineTermsofUse(): Promise<void> {
    await this.auth.logOut();
    await this.overlay.dismiss();
  }
}
