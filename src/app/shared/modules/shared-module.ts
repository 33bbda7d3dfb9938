import { FormsModule, ReactiveFormsModule } from '@angular/forms';
import { RouterModule } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { AppUpdateComponent } from '../../core/updates/app-update-component';
import { EmailAddressesFormComponent } from '../email/email-addresses-form-component';
import { VerificationCodeComponent } from '../email/verification-code-component';
import { LoadingComponent } from '../../base/feedback/loading-component';
import { DefaultLayoutComponent } from '../sign-in-frame/default-layout-component';
import { BottomNavComponent } from '../widgets/bottom-nav-component';
import { LogoComponent } from '../widgets/logo-component';
import { SelectableTextEditorComponent } from '../widgets/selectable-text-editor-component';
import { DatePickerModule } from './date-picker-module';
import { FormValidatorModule } from './form-validator-module';
import { InputMaskModule } from './input-mask-module';
import { PasswordModule } from './password-module';
import { SelectModule } from './select-module';
import { SharedPipesModule } from './shared-pipes-module';
import { SharedProvidersModule } from './shared-providers-module';

/** What most screens are made of. A component that imports it carries only what its template uses. */
export const SharedModule = [
  AppUpdateComponent,
  BottomNavComponent,
  DatePickerModule,
  DefaultLayoutComponent,
  EmailAddressesFormComponent,
  FormsModule,
  FormValidatorModule,
  InputMaskModule,
  LoadingComponent,
  LogoComponent,
  PasswordModule,
  ReactiveFormsModule,
  RouterModule,
  SelectableTextEditorComponent,
  SelectModule,
  SharedPipesModule,
  SharedProvidersModule,
  TranslatePipe,
  VerificationCodeComponent,
] as const;
