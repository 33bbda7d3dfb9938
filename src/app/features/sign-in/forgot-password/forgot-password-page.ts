/*
 * Shows the form that asks for an email address and leaves the sending to ForgotPasswordService,
 * which it provides itself, so form and message belong to this one page. Ionic may keep a page
 * alive after it is left, so the clean-up hangs on ionViewWillEnter and not on the constructor:
 * each entry closes open overlays, clears the existing connections and resets the service.
 */
import { Component, inject } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInput } from '@ionic/angular/ion-input';
import { TranslatePipe } from '@ngx-translate/core';
import { arrowForwardOutline } from 'ionicons/icons';
import { Overlays } from '../../../base/feedback/overlays';
import { ExistingConnections } from '../../../core/session/existing-connections';
import { FormValidatorDirective } from '../../../shared/forms/form-validator-directive';
import { isInvalid } from '../../../shared/forms/is-invalid';
import { DefaultLayoutComponent } from '../../../shared/sign-in-frame/default-layout-component';
import { LoginFooterComponent } from '../../../shared/sign-in-frame/login-footer-component';
import { LoginHeaderComponent } from '../../../shared/sign-in-frame/login-header-component';
import { FieldComponent } from '../../../shared/widgets/field-component';
import { ProblemComponent } from '../../../shared/widgets/problem-component';
import { LoginSeparatorComponent } from '../login/login-separator-component';
import { ForgotPasswordService } from './forgot-password-service';

/** Mails a sign-in link to a patient who has forgotten the password. */
@Component({
  selector: 'kpt-forgot-password',
  templateUrl: './forgot-password-page.html',
  providers: [ForgotPasswordService],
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
    ProblemComponent,
    ReactiveFormsModule,
    TranslatePipe,
  ],
})
export class ForgotPasswordPage {
  private readonly overlays = inject(Overlays);
  private readonly connections = inject(ExistingConnections);
  protected readonly service = inject(ForgotPasswordService);
  /**
   * Needs the service of the line above: fields are set in the order of their declaration, so
   * moving this up would read the form of an undefined service.
   */
  protected readonly isInvalid = isInvalid(this.service.form);
  protected readonly icons = { arrowForwardOutline };

  ionViewWillEnter(): void {
    this.overlays.closeAllOverlays();
    // Not waited for: the form is emptied at once, while the clearing may still be going on.
    void this.connections.clear();
    this.service.start();
  }
}
