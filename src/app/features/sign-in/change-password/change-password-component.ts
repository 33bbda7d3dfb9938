import { Component, input } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { IonBackButton } from '@ionic/angular/ion-back-button';
import { TranslatePipe } from '@ngx-translate/core';
import { FormValidatorDirective } from '../../../shared/forms/form-validator-directive';
import { FieldComponent } from '../../../shared/widgets/field-component';
import { PasswordComponent } from '../../../shared/widgets/password-component';
import type { ChangePasswordFormModel } from './change-password-form-model';

@Component({
  selector: 'kpt-change-password',
  imports: [
    FieldComponent,
    FormValidatorDirective,
    IonBackButton,
    PasswordComponent,
    ReactiveFormsModule,
    TranslatePipe,
  ],
  template: `
    <ion-back-button defaultHref="app/pages/my-account" [text]="'app.BACK' | translate" />
    <h1>{{ 'changePassword.TITLE' | translate }}</h1>
    <form kptFormValidator autocomplete="off" [formGroup]="form().formGroup">
      <kpt-field label="changePassword.NEW_PASSWORD" required>
        <kpt-password
          placeholder="changePassword.NEW_PASSWORD"
          enterkeyhint="next"
          [control]="form().controls.newPassword"
        />
        <p class="muted">{{ 'app.STRONG_PASSWORD' | translate }}</p>
      </kpt-field>
      <kpt-field label="app.CONFIRM_PASSWORD" required>
        <kpt-password placeholder="app.CONFIRM_PASSWORD" [control]="form().controls.confirmPassword" />
      </kpt-field>
    </form>
  `,
})
export class ChangePasswordComponent {
  readonly form = input.required<ChangePasswordFormModel>();
}
