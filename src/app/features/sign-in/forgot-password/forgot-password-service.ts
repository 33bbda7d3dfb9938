/*
 * Holds the form for the email address and the message shown when the request for a sign-in link
 * fails. sendLoginEmail passes the address to requestLoginLink, and the two navigate methods lead
 * to other pages with the returnUrl still in the query.
 */
import { inject, Injectable, signal } from '@angular/core';
import { FormGroup } from '@angular/forms';
import { NavController } from '@ionic/angular/nav-controller';
import { catchError, EMPTY } from 'rxjs';
import { exclusive } from '../../../base/helpers/exclusive';
import { appRoutePaths } from '../../../core/routes/app-route-paths';
import { AuthService } from '../../../core/session/auth-service';
import { requiredValidator } from '../../../shared/forms/control-validators';
import { EmailValidator } from '../../../shared/forms/email-validator';
import { textControl } from '../../../shared/forms/text-control';
import { LoginModeEnum, withReturnUrl } from '../login-query';
import { requestLoginLink } from '../request-login-link';

/** Sends a sign-in link. Each page provides an instance of its own. */
@Injectable()
export class ForgotPasswordService {
  private readonly auth = inject(AuthService);
  private readonly navigation = inject(NavController);

  readonly errorMessage = signal('');
  readonly emailControl = textControl('', EmailValidator.create(), requiredValidator);
  readonly form = new FormGroup({ email: this.emailControl });

  /** Empties the form each time the page is entered. */
  start(): void {
    // Also marks the control as pristine and untouched, which setting an empty value would not.
    this.emailControl.reset();
    this.errorMessage.set('');
  }

  readonly sendLoginEmail = exclusive(() => {
    // EMPTY completes without a value, so an invalid form sends nothing.
    if (this.form.invalid) return EMPTY;
    return requestLoginLink(this.auth, this.emailControl.value).pipe(
      catchError(() => {
        // The failure ends here as a message: EMPTY takes its place, so the caller sees a plain
        // completion.
        this.errorMessage.set('An error occurred while trying to request a login link. Please try again.');
        return EMPTY;
      }),
    );
  });

  navigateActivateAccount(): void {
    void this.navigation.navigateForward(appRoutePaths.accountSetupInstructions, withReturnUrl());
  }

  navigateUsernameLogin(): void {
    // LoginFormService opens in password mode for this value.
    void this.navigation.navigateForward(appRoutePaths.loginForm, withReturnUrl({ mode: LoginModeEnum.Username }));
  }
}
