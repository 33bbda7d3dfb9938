import { Component, inject } from '@angular/core';
import { DeviceBiometrics } from '../../../core/biometrics/device-biometrics';
import { IdleService } from '../../../core/idle/idle-service';
import { AuthService } from '../../../core/session/auth-service';
import { currentQueryParams } from '../../../shared/sign-in-frame/current-query-params';
import { DefaultLayoutComponent } from '../../../shared/sign-in-frame/default-layout-component';
import { SquareLoadingComponent } from '../../../shared/widgets/square-loading-component';
import { whenTurnedAway } from '../when-turned-away';

/** Signs in whoever opened a mailed link. */
@Component({
  selector: 'kpt-login-authorize',
  imports: [DefaultLayoutComponent, SquareLoadingComponent],
  template: `
    <kpt-default-layout logoType="transparent-with-text" [logoWidth]="150">
      <kpt-square-loading text="login.VERIFYING" />
    </kpt-default-layout>
  `,
})
export class LoginAuthorizePage {
  private readonly auth = inject(AuthService);
  private readonly biometrics = inject(DeviceBiometrics);
  private readonly idle = inject(IdleService);

  constructor() {
    whenTurnedAway(
      () => true,
      () => void this.auth.logOut(),
    );
  }

  ionViewWillEnter(): void {
    this.auth.loginWithKey(currentQueryParams()['key'] ?? null).subscribe(() => {
      this.idle.start();
      this.biometrics.consumeAutoPromptBiometric(); // else signing out would lead straight in again
    });
  }
}
