import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, convertToParamMap } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { provideTranslateService } from '@ngx-translate/core';
import { type Observable, of, Subject, throwError } from 'rxjs';
import { SessionTimedOutError } from '../../../base/errors/errors';
import { ToastService } from '../../../base/feedback/toast-service';
import { AuthService } from '../../../core/session/auth-service';
import { ResetPasswordFormPage } from './reset-password-form-page';
import { ResetPasswordService } from './reset-password-service';

it('uses the key once for two quick taps, again after a failure, and then knows why it may be used up', async () => {
  const answer$ = new Subject<never>();
  const resetPassword = vi.fn(() => answer$);
  const [error, warn] = [vi.fn(), vi.fn()];
  const getResetPasswordToken = vi.fn((): Observable<unknown> => of(null));
  const service = { getPracticeName: () => of(''), getResetPasswordToken, resetPassword };
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: ActivatedRoute, useValue: { snapshot: { paramMap: convertToParamMap({}) } } },
      { provide: AuthService, useValue: {} },
      { provide: NavController, useValue: { navigateRoot: () => Promise.resolve(true) } },
      { provide: ResetPasswordService, useValue: service },
      { provide: ToastService, useValue: { error, warn } },
    ],
  });
  const fixture = TestBed.createComponent(ResetPasswordFormPage);
  await fixture.whenStable();
  const page = fixture.nativeElement as HTMLElement;
  for (const field of page.querySelectorAll('ion-input')) {
    field.dispatchEvent(new CustomEvent('ionInput', { detail: { value: 'Passw0rd' } }));
  }
  const submit = () => page.querySelector('form')?.dispatchEvent(new Event('submit'));
  submit();
  submit();
  expect(resetPassword.mock.calls).toEqual([[{ password: 'Passw0rd' }]]);

  answer$.error(new Error('offline'));
  expect(error).toHaveBeenCalledOnce();
  submit();
  expect(resetPassword).toHaveBeenCalledTimes(2);

  getResetPasswordToken.mockReturnValue(throwError(() => new SessionTimedOutError()));
  submit();
  expect(resetPassword).toHaveBeenCalledTimes(2);
  expect(warn.mock.calls).toEqual([['resetPassword.MAY_BE_SAVED']]);
});
