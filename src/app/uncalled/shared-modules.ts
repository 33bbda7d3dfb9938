/*
 * Groups components, directives, pipes and Angular modules into constant arrays, some of which
 * contain others. Angular flattens nested arrays in `imports`, so a component writes `imports:
 * [SharedModule]` and can use everything inside. These are plain arrays and no NgModules: they
 * have no providers or injector of their own. They are evaluated from top to bottom when the file
 * loads, so a list must stand below the lists it contains, or loading ends in a ReferenceError.
 */
import { CommonModule } from '@angular/common';
import { FormsModule, ReactiveFormsModule } from '@angular/forms';
import { RouterModule } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadingComponent } from '../base/feedback/loading-component';
import { CardNumberPipe } from '../base/helpers/card-number-pipe';
import { ExpirationDatePipe } from '../base/helpers/expiration-date-pipe';
import { FileSizePipe } from '../base/helpers/file-size-pipe';
import { SearchFilterPipe } from '../base/helpers/search-filter-pipe';
import { WarningTitleMessagePipe } from '../base/helpers/warning-title-message-pipe';
import { AppUpdateComponent } from '../core/updates/app-update-component';
import { EmailAddressesFormComponent } from '../shared/email/email-addresses-form-component';
import { VerificationCodeComponent } from '../shared/email/verification-code-component';
import { FormValidatorDirective } from '../shared/forms/form-validator-directive';
import { DefaultLayoutComponent } from '../shared/sign-in-frame/default-layout-component';
import { BottomNavComponent } from '../shared/widgets/bottom-nav-component';
import { DatePickerComponent } from '../shared/widgets/date-picker-component';
import { InputMaskDirective } from '../shared/widgets/input-mask-directive';
import { LogoComponent } from '../shared/widgets/logo-component';
import { PasswordComponent } from '../shared/widgets/password-component';
import { SelectComponent } from '../shared/widgets/select-component';
import { SelectableTextEditorComponent } from '../shared/widgets/selectable-text-editor-component';

// Lists for a component's `imports`, kept for what comes next: nothing in the app needs them.

export const CommonOnlyModule = [CommonModule] as const;

export const DatePickerModule = [DatePickerComponent] as const;

export const FormValidatorModule = [FormValidatorDirective] as const;

export const InputMaskModule = [InputMaskDirective] as const;

export const PasswordModule = [PasswordComponent] as const;

export const SelectModule = [SelectComponent] as const;

/**
 * Holds no providers, only the list with Angular's CommonModule.
 */
export const SharedProvidersModule = [CommonOnlyModule] as const;

export const SharedPipesModule = [
  CardNumberPipe,
  ExpirationDatePipe,
  FileSizePipe,
  SearchFilterPipe,
  WarningTitleMessagePipe,
] as const;

/**
 * Both kinds of Angular forms come with it, template-driven and reactive. An entry added here
 * reaches SharedDocumentsModule too.
 */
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

/**
 * The pipes are in SharedModule already; Angular counts an import that is listed twice only once.
 */
export const SharedDocumentsModule = [SharedModule, SharedPipesModule] as const;
