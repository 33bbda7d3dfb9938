/*
 * Follows one notice through its whole life: a failed load, a second try, reading, accepting, and
 * an answer that arrives after the notice is gone. The fakes for accepting, storing, navigating
 * and closing all push into `steps`, so one array proves their order. `ForeignForm` is the real
 * one, since its state is what the reading part checks.
 */
import { TestBed } from '@angular/core/testing';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { provideTranslateService } from '@ngx-translate/core';
import { of, Subject, throwError } from 'rxjs';
import type { TermsOfUseDto } from '../../api/portal/terms-of-use';
import { EmbeddedBrowserService } from '../../base/native/embedded-browser-service';
import { Detour } from '../guards/detour';
import { AppLogger } from '../logging/app-logger';
import { AuthService } from '../session/auth-service';
import { ForeignForm } from '../session/foreign-form';
import { StorageHelper } from '../storage/storage-helper';
import type { StorageKey } from '../storage/storage-key';
import { AcceptTermsOfUseComponent } from './accept-terms-of-use-component';
import { AcceptTermsOfUseService } from './accept-terms-of-use-service';

it('accepts the terms that are shown, once they could be loaded and read, and remembers it before it goes on', async () => {
  const terms$ = new Subject<Partial<TermsOfUseDto>>();
  const getAcceptTerms = vi.fn(() => terms$.asObservable());
  // Only the first call fails; the retry gets the subject, which the test answers when it likes.
  getAcceptTerms.mockReturnValueOnce(throwError(() => new Error('offline')));
  const steps: unknown[] = [];
  const step =
    (name: string) =>
    (argument?: unknown): unknown => {
      // Recorded when called, and answered at once, so the whole chain has run by the time
      // `click()` returns.
      steps.push([name, argument]);
      return of(null);
    };
  const exit$ = new Subject<void>();
  const acceptTermsOfUse = vi.fn(step('accept'));
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      {
        provide: AcceptTermsOfUseService,
        useValue: { getAcceptTerms, acceptTermsOfUse },
      },
      { provide: StorageHelper, useValue: { store: ({ name }: StorageKey) => step('store')(name) } },
      { provide: Detour, useValue: { sendTo: step('go to') } },
      { provide: IonModalToken, useValue: { dismiss: step('close') } },
      { provide: AuthService, useValue: {} },
      { provide: EmbeddedBrowserService, useValue: { create: () => ({ exit$ }) } },
      { provide: AppLogger, useValue: { error: () => undefined } },
    ],
  });
  const fixture = TestBed.createComponent(AcceptTermsOfUseComponent);
  await fixture.whenStable();
  const page = fixture.nativeElement as HTMLElement;
  const accept = page.querySelector<HTMLIonButtonElement>('ion-footer ion-button');
  // After the failed load there is no uid yet, and without one nothing can be accepted.
  expect(accept?.disabled).toBe(true);
  // Has to come before `terms$.next`: a plain subject doesn't replay, so a value sent before the
  // retry subscribes would be lost.
  page.querySelector<HTMLElement>('kpt-load-failed ion-button')?.click();

  terms$.next({ uid: 'terms-2', contentLink: 'https://www.example.com/terms' });
  await fixture.whenStable();
  expect(page.querySelector('kpt-load-failed')).toBeNull();
  expect(accept?.disabled).toBe(false);

  const { isOpen$ } = TestBed.inject(ForeignForm); // there is more time to read, but not unlimited time
  page.querySelector('a')?.click();
  expect(isOpen$.value).toBe(true);
  exit$.next();
  expect(isOpen$.value).toBe(false);

  accept?.click();
  expect(steps).toEqual([
    ['accept', 'terms-2'],
    ['store', 'terms-accepted'],
    ['go to', '/app/pages/dashboard'],
    ['close', undefined],
  ]);

  const late$ = new Subject<null>();
  acceptTermsOfUse.mockReturnValue(late$);
  accept?.click();
  fixture.destroy(); // by a sign-out
  late$.next(null); // somebody else may be signed in by now
  // The new return value replaces the recording fake, so the second click adds no step itself. A
  // fifth entry could only come from storing, navigating or closing after the notice was
  // destroyed.
  expect(steps).toHaveLength(4);
});
