import { Component, inject } from '@angular/core';
import { FormGroup, ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInput } from '@ionic/angular/ion-input';
import { TranslatePipe } from '@ngx-translate/core';
import { arrowForwardOutline } from 'ionicons/icons';
import { EMPTY } from 'rxjs';
import { exclusive } from '../../../base/helpers/exclusive';
import { AuthService } from '../../../core/session/auth-service';
import { requiredValidator } from '../../../shared/forms/control-validators';
import { EmailValidator } from '../../../shared/forms/email-validator';
import { FormValidatorDirective } from '../../../shared/forms/form-validator-directive';
import { isInvalid } from '../../../shared/forms/is-invalid';
import { textControl } from '../../../shared/forms/text-control';
import { DefaultLayoutComponent } from '../../../shared/sign-in-frame/default-layout-component';
import { LoginFooterComponent } from '../../../shared/sign-in-frame/login-footer-component';
import { FieldComponent } from '../../../shared/widgets/field-component';
import { bringDataControls } from '../bring-data-controls';
import { requestLoginLink } from '../request-login-link';

/** Offers a new sign-in link to somebody who has opened one too late, or twice. */
@Component({
  selector: 'kpt-expired-link',
  templateUrl: './expired-link-page.html',
  imports: [
    DefaultLayoutComponent,
    FieldComponent,
    FormValidatorDirective,
    IonButton,
    IonIcon,
    IonInput,
    LoginFooterComponent,
    ReactiveFormsModule,
    TranslatePipe,
  ],
})
export class ExpiredLinkPage {
  private readonly auth = inject(AuthService);

  private readonly emailControl = textControl('', requiredValidator, EmailValidator.create());
  protected readonly form = new FormGroup({ email: this.emailControl });
  protected readonly isInvalid = isInvalid(this.form);
  protected readonly icons = { arrowForwardOutline };

  constructor() {
    bringDataControls();
  }

  protected readonly sendNewLink = exclusive(() =>
    this.form.invalid ? EMPTY : requestLoginLink(this.auth, this.emailControl.value),
  );
}
