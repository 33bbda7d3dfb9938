/*
 * Shows the sign-in form and leaves the sign-in itself to LoginFormService, whose signals drive
 * it. Each entry closes overlays, clears the existing connections, restarts the service and reads
 * whether the news of a payment is still unread; leaving deletes that mark if it was found. The
 * page also looks after the focus: an effect moves it once a try has failed, and changeWay() gives
 * it back after the tapped button has gone.
 */
import { afterNextRender, afterRenderEffect, Component, inject, Injector, signal, viewChild } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInput } from '@ionic/angular/ion-input';
import { TranslatePipe } from '@ngx-translate/core';
import { alertCircleOutline, arrowForwardOutline } from 'ionicons/icons';
import { Overlays } from '../../../base/feedback/overlays';
import { appRoutePaths } from '../../../core/routes/app-route-paths';
import { ExistingConnections } from '../../../core/session/existing-connections';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { FormValidatorDirective } from '../../../shared/forms/form-validator-directive';
import { isInvalid } from '../../../shared/forms/is-invalid';
import { DefaultLayoutComponent } from '../../../shared/sign-in-frame/default-layout-component';
import { LoginFooterComponent } from '../../../shared/sign-in-frame/login-footer-component';
import { LoginHeaderComponent } from '../../../shared/sign-in-frame/login-header-component';
import { FieldComponent } from '../../../shared/widgets/field-component';
import { PasswordComponent } from '../../../shared/widgets/password-component';
import { ProblemComponent } from '../../../shared/widgets/problem-component';
import { LoginModeEnum } from '../login-query';
import { whenSameAddressAsked } from '../when-same-address-asked';
import { LoginErrorEnum, LoginFormService } from './login-form-service';
import { LoginSeparatorComponent } from './login-separator-component';

@Component({
  selector: 'kpt-login',
  templateUrl: './login-page.html',
  providers: [LoginFormService],
  imports: [
    DefaultLayoutComponent,
    FieldComponent,
    FormValidatorDirective,
    IonButton,
    IonIcon,
    IonInput,
    LoginFooterComponent,
    LoginHeaderComponent,
    LoginSeparatorComponent,
    PasswordComponent,
    ProblemComponent,
    ReactiveFormsModule,
    TranslatePipe,
  ],
})
export class LoginPage {
  private readonly overlays = inject(Overlays);
  private readonly connections = inject(ExistingConnections);
  private readonly storage = inject(StorageHelper);
  private readonly injector = inject(Injector);
  protected readonly service = inject(LoginFormService);
  protected readonly modes = LoginModeEnum;
  protected readonly errors = LoginErrorEnum;
  /**
   * Has to follow service, whose form it reads when the page is built.
   */
  protected readonly isInvalid = isInvalid(this.service.loginForm);
  private readonly passwordField = viewChild<FieldComponent>('passwordField');
  /** Whether the last session ended before the patient had read how a payment went. */
  protected readonly isPaymentUnread = signal(false);
  protected readonly icons = { alertCircleOutline, arrowForwardOutline };

  constructor() {
    // Runs after rendering, when a field just shown can take the focus. Error and field are read
    // before the early return, so a change of either runs it again; while isLoading is true it
    // holds back, and it follows when loading ends.
    afterRenderEffect(() => {
      const error = this.service.loginError();
      const field = this.passwordField();
      if (!field || this.service.isLoading()) return;
      if (error === LoginErrorEnum.BadPassword) field.focus();
      // Not the field: its keyboard would push the notice out, and another password doesn't help.
      if (error === LoginErrorEnum.Locked) this.overlays.giveBackFocus();
    });
    // Ionic calls ionViewWillEnter on a change of page. Asking for the address already shown need
    // not bring one, so the steps of an entry are run by hand.
    whenSameAddressAsked(appRoutePaths.loginForm, () => {
      this.ionViewWillEnter();
    });
  }

  ionViewWillEnter(): void {
    this.overlays.closeAllOverlays();
    void this.connections.clear();
    this.service.start();
    this.isPaymentUnread.set(!!this.storage.read(StorageHelper.isPaymentUnreadKey));
  }

  /** Forgets the news of a payment, which the patient has read by now. */
  ionViewWillLeave(): void {
    // Looks at the signal, not at the storage: if the entry found no mark, one written since then
    // hasn't been shown and stays.
    if (this.isPaymentUnread()) this.storage.delete(StorageHelper.isPaymentUnreadKey);
  }

  /** Shows the other way to sign in. The tapped button goes, and the focus with it. */
  protected changeWay(): void {
    this.service.toggleMode();
    const giveBackFocus = () => {
      this.overlays.giveBackFocus();
    };
    // Called from a tap, outside an injection context, so the injector is passed in. Before the
    // next render the old button would still be there.
    afterNextRender(giveBackFocus, { injector: this.injector });
  }
}
