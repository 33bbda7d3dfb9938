/*
 * Checks which message the patient gets when sending the same request fails several times. A
 * refusal is passed on in the practice's words until a try has gone unanswered; after that it may
 * be the patient's own earlier request that holds the time.
 */
import { TestBed } from '@angular/core/testing';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { NavController } from '@ionic/angular/nav-controller';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { throwError } from 'rxjs';
import { BadRequestError, type FailedAction, NoConnectionError } from '../../../base/errors/errors';
import { Overlays } from '../../../base/feedback/overlays';
import { AppointmentService } from '../list/appointment-service';
import { ConfirmRequestComponent } from './confirm-request-component';

const refusal = new BadRequestError({ error: 'Somebody else has just taken this time.' });

it('doesn’t say that somebody else has a time that the patient may have asked for', async () => {
  const told: unknown[] = [];
  // Collects the message of each failure that reaches the global reportError, in order.
  vi.stubGlobal('reportError', ({ failure }: FailedAction) => told.push((failure as Error).message));
  const requestAppointment = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService({ lang: 'en' }),
      { provide: AppointmentService, useValue: { requestAppointment } },
      { provide: NavController, useValue: {} },
      { provide: IonModalToken, useValue: {} },
      { provide: Overlays, useValue: { closeToasts: vi.fn(), setWayOut: vi.fn() } },
    ],
  });
  // The component uses this translation as a date pattern. If it were missing, the key itself
  // would be taken for the pattern.
  TestBed.inject(TranslateService).setTranslation('en', { availableAppointment: { DAY_FORMAT: 'P' } });
  const fixture = TestBed.createComponent(ConfirmRequestComponent);
  fixture.componentRef.setInput('data', { startDateTime: '2026-03-02T09:00:00' });
  await fixture.whenStable();
  // One component instance gets all three failures, since it has to remember the second when the
  // third comes. The first refusal keeps its text; the same refusal after the lost connection is
  // replaced.
  for (const failure of [refusal, new NoConnectionError(), refusal]) {
    requestAppointment.mockReturnValue(throwError(() => failure));
    (fixture.nativeElement as HTMLElement).querySelector('ion-button')?.click();
    await fixture.whenStable();
  }
  expect(told).toEqual([refusal.message, 'No connection found', 'The practice may have this request already']);
  vi.unstubAllGlobals();
});
