import { Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { switchMap } from 'rxjs';
import { NoticeComponent } from '../../shared/feedback/notice-component';
import { tellNoConnection } from '../../shared/feedback/tell-no-connection';
import { withLoader } from '../../shared/feedback/with-loader';
import { EmbeddedBrowserService } from '../../shared/native/embedded-browser-service';
import { Detour } from '../guards/detour';
import { appRoutePaths } from '../routes/app-route-paths';
import { AuthService } from '../session/auth-service';
import { StorageHelper } from '../storage/storage-helper';
import { AcceptTermsOfUseService } from './accept-terms-of-use-service';

/** New terms of use: who doesn't accept them is signed out. */
@Component({
  selector: 'kpt-accept-terms-use',
  imports: [IonButton, NoticeComponent, TranslatePipe],
  template: `
    <kpt-notice
      [header]="'termsOfUse.TERMS_OF_USE' | translate"
      [heading]="'termsOfUse.UPDATED_TERMS_OF_USE' | translate"
    >
      <p>
        {{ 'termsOfUse.REVISED' | translate }}
        <a [href]="termsOfUseUrl()" (click)="navigateTermsofUse($event)">{{
          'termsOfUse.TERMS_OF_USE' | translate
        }}</a>.
      </p>
      <p class="muted">{{ 'termsOfUse.DESCRIPTION' | translate }}</p>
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
  private readonly storage = inject(StorageHelper);
  private readonly detour = inject(Detour);
  private readonly translate = inject(TranslateService);
  private readonly overlay = inject(IonModalToken);

  protected readonly termsOfUseUrl = signal('');
  protected readonly acceptTermsOfUseUid = signal('');

  constructor() {
    this.terms.getAcceptTerms().subscribe(({ uid, contentLink }) => {
      this.acceptTermsOfUseUid.set(uid);
      this.termsOfUseUrl.set(contentLink);
    });
  }

  protected navigateTermsofUse(click: Event): void {
    click.preventDefault();
    if (!this.termsOfUseUrl()) return;
    this.browser.create(this.termsOfUseUrl(), { toolbarColor: '#41c2d2', toolbarTextColor: '#fafafa' });
  }

  protected acceptTermsofUse(): void {
    this.terms
      .acceptTermsOfUse(this.acceptTermsOfUseUid())
      .pipe(
        switchMap(() => this.storage.store(StorageHelper.termsAccepted, true)), // the dashboard's guard reads it
        withLoader(),
        tellNoConnection(this.translate),
      )
      .subscribe(() => {
        this.detour.sendTo(appRoutePaths.dashboard);
        void this.overlay.dismiss();
      });
  }

  protected async declineTermsofUse(): Promise<void> {
    await this.auth.logOut();
    await this.overlay.dismiss();
  }
}
