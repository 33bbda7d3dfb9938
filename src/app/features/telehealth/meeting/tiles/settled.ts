import { inject, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { debounceTime } from 'rxjs';
import type { TelehealthState } from '../../visits/telehealth-state';
import { TelehealthStore } from '../../visits/telehealth-store';

/** A part of the visit's state, updated after 200 ms without a change: people and speakers change in bursts. */
export function settled<T>(selector: (state: { telehealth: TelehealthState }) => T): Signal<T> {
  const store = inject(TelehealthStore);
  return toSignal(store.select(selector).pipe(debounceTime(200)), { initialValue: store.selectSignal(selector)() });
}
