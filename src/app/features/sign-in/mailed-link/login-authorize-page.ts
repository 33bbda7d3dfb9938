import { Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { LockedError } from '../../../base/errors/errors';
import { LoadFailedComponent } from '../../../base/feedback/load-failed-component';
import { DeviceBiometrics } from '../../../core/biometrics/device-biometrics';
import { AppSettingsService } from '../../../core/config/app-settings-service';
import { AppLogger } from '../../../core/logging/app-logger';
import { appRoutePaths } from '../../../core/routes/app-route-paths';
import { AuthService } from '../../../core/session/auth-service';
import { currentQueryParams } from '../../../shared/sign-in-frame/current-query-params';
import { DefaultLayoutComponent } from '../../../shared/sign-in-frame/default-layout-component';
import { SquareLoadingComponent } from '../../../shared/widgets/square-loading-component';
import { whenTurnedAway } from '../when-turned-away';

/** Signs in the person who has opened a mailed link. */
@Component({
  selector: 'kpt-login-authorize',
  imports: [DefaultLayoutComponent, IonButton, LoadFailedComponent, SquareLoadingComponent, TranslatePipe],
  template: `
    <kpt-default-layout logoType="transparent-with-text" [logoWidth]="150">
      @if (hasFailed()) {
        <kpt-load-failed [text]="'login.NOT_SIGNED_IN' | translate" (again)="signIn()" />
      } @else if (isHeldBack()) {
        <ion-button expand="block" fill="outline" (click)="signIn()">{{ 'login.LOGIN' | translate }}</ion-button>
      } @else {
        <kpt-square-loading text="login.VERIFYING" />
      }
      @if (hasFailed() || isHeldBack()) {
        <ion-button expand="block" fill="clear" (click)="signOut()">{{ 'login.BACK_TO_LOGIN' | translate }}</ion-button>
      }
    </kpt-default-layout>
  `,
})
export class LoginAuthorizePage {
  private readonly auth = inject(AuthService);
  private readonly biometrics = inject(DeviceBiometrics);
  private readonly logger = inject(AppLogger);
  private readonly navigation = inject(NavController);
  protected readonly hasFailed = signal(false);
  /** Whether the key waits for a tap, because a foreign server would get it: the page first warns of that. */
  protected readonly isHeldBack = signal(inject(AppSettingsService).getForeignHost() !== undefined);

  constructor() {
    whenTurnedAway(
      () => true,
      () => {
        this.signOut();
      },
      (failure) => {
        this.offerAnotherTry(failure);
      },
    );
  }

  ionViewWillEnter(): void {
    if (this.isHeldBack()) this.auth.isKeyWaiting = true;
    else this.signIn();
  }

  protected signIn(): void {
    this.hasFailed.set(false);
    this.isHeldBack.set(false);
    this.auth.loginWithKey(currentQueryParams()['key'] ?? null).subscribe({
      next: () => {
        this.biometrics.consumeAutoPromptBiometric(); // no question for face or finger right after signing out
      },
      error: (failure: unknown) => {
        if (failure instanceof LockedError) {
          void this.tellLock();
          return;
        }
        this.offerAnotherTry(failure);
      },
    });
  }

  protected signOut(): void {
    void this.auth.logOut();
  }

  private async tellLock(): Promise<void> {
    await this.auth.logOut(false);
    const problem = 'This account is locked for now. Please contact your practice.';
    await this.navigation.navigateRoot(appRoutePaths.loginForm, { state: { problem } });
  }

  private offerAnotherTry(failure: unknown): void {
    this.logger.error('Error signing in by a mailed link', failure);
    this.hasFailed.set(true);
  }
}
