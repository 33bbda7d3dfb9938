import { TestBed } from '@angular/core/testing';
import { type Observable, of } from 'rxjs';
import type { PaymentCardDto } from '../api/portal/card';
import { CardApiService } from '../features/billing/cards/card-api-service';
import { ElavonLightboxService } from '../features/billing/cards/elavon-lightbox-service';
import { PaymentCardService } from './payment-card-service';

it('keeps each patient’s cards for an hour, and asks again after a change', () => {
  const onFile: Partial<PaymentCardDto>[] = [{ id: 'a' }];
  // Answers with a copy: the later push into `onFile` must not change a list that was already
  // emitted.
  const ask = vi.fn<(patientRid: number) => Observable<object[]>>(() => of([...onFile]));
  const create = (card: PaymentCardDto) => {
    onFile.push({ ...card, id: 'b' });
    return of('b');
  };
  const api = { paymentCardsGetPaymentCards: ask, paymentCardsCreatePaymentCard: create };
  TestBed.configureTestingModule({
    providers: [
      { provide: CardApiService, useValue: api },
      { provide: ElavonLightboxService, useValue: {} },
    ],
  });
  const service = TestBed.inject(PaymentCardService);
  const seen = vi.fn();
  service.getAll(7).subscribe(seen);
  service.getAll(7).subscribe();
  service.getAll(8).subscribe();
  expect(ask.mock.calls).toEqual([[7], [8]]);
  const added = vi.fn();
  service.Add({ patientRid: 7, label: 'New' } as PaymentCardDto).subscribe(added);
  expect(added).toHaveBeenCalledWith({ patientRid: 7, label: 'New', id: 'b' });
  expect(seen).toHaveBeenLastCalledWith([{ id: 'a' }, { patientRid: 7, label: 'New', id: 'b' }]);
  // Patients 7 and 8 took one request each, and the added card causes the third, for patient 7
  // alone.
  expect(ask).toHaveBeenCalledTimes(3);
});
