import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, convertToParamMap } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { of, Subject } from 'rxjs';
import { ToastService } from '../../../base/feedback/toast-service';
import { AuthService } from '../../../core/session/auth-service';
import { ResetPasswordFormPage } from './reset-password-form-page';
import { ResetPasswordService } from './reset-password-service';

it('uses the key once for two quick taps, and again after a failure', async () => {
  const answer$ = new Subject<never>();
  const resetPassword = vi.fn(() => answer$);
  const error = vi.fn();
  const service = { getPracticeName: () => of(''), getResetPasswordToken: () => of(null), resetPassword };
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: ActivatedRoute, useValue: { snapshot: { paramMap: convertToParamMap({}) } } },
      { provide: AuthService, useValue: {} },
      { provide: ResetPasswordService, useValue: service },
      { provide: ToastService, useValue: { error } },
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
});
