import { TestBed } from '@angular/core/testing';
import { firstValueFrom, Subject } from 'rxjs';
import { Overlays } from '../../base/feedback/overlays';
import { type OptionChoice, OptionPicker } from './option-picker';

it('gives an answer to the field that asked, not to one tapped while the list loads', async () => {
  const list = new Subject<OptionChoice | undefined>();
  const openModal = vi.fn(() => firstValueFrom(list));
  TestBed.configureTestingModule({ providers: [{ provide: Overlays, useValue: { openModal } }] });
  const picker = TestBed.inject(OptionPicker);
  const ask = (value: string) =>
    picker.pickOptions({
      heading: '',
      options: [],
      selected: [value],
      multiple: false,
      filter: false,
    });

  const provider = ask('Dr. Ruiz');
  const location = ask('Hill Street');
  list.next({ role: 'set', values: ['Dr. Chen'] });
  expect(await provider).toEqual({ role: 'set', values: ['Dr. Chen'] });
  expect(await location).toEqual({ role: 'cancel', values: ['Hill Street'] });
  expect(openModal).toHaveBeenCalledOnce();

  openModal.mockResolvedValue(undefined);
  expect(await ask('Hill Street')).toEqual({ role: 'cancel', values: ['Hill Street'] });
  expect(openModal).toHaveBeenCalledTimes(2);
});
