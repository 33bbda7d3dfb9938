import { Component, DestroyRef, inject, input, type OnInit, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl } from '@angular/forms';
import { startWith } from 'rxjs';
import { toCardExpiry } from '../../../base/helpers/date-formats';
import { isBeforeToday, isValidDate } from '../../../base/helpers/date-helpers';
import { DatePickerComponent } from '../../../shared/widgets/date-picker-component';
import { readCardExpiry } from './card-expiry';

/** The month in which a card on file ends; its control holds "MMYY". */
@Component({
  selector: 'kpt-expiration-date',
  imports: [DatePickerComponent],
  template: `
    <kpt-date-picker
      dateFormat="MM/YY"
      placeholder="mm/yy"
      [control]="dateSelector"
      [min]="minYear()"
      [max]="maxYear"
    />
  `,
})
export class ExpirationDateComponent implements OnInit {
  readonly control = input.required<FormControl<string>>();

  protected readonly dateSelector = new FormControl<Date | null>(null);
  protected readonly minYear = signal(new Date());
  protected readonly maxYear = new Date(new Date().getFullYear() + 9, 11);
  private readonly destroyRef = inject(DestroyRef);

  ngOnInit(): void {
    const control = this.control();
    control.valueChanges.pipe(startWith(control.value), takeUntilDestroyed(this.destroyRef)).subscribe((expiry) => {
      const month = readCardExpiry(expiry);
      this.dateSelector.setValue(isValidDate(month) ? month : null, { emitEvent: false });
      this.minYear.set(isBeforeToday(month) ? month : new Date()); // an expired card shows its month, too
    });
    this.dateSelector.valueChanges.pipe(takeUntilDestroyed(this.destroyRef)).subscribe((month) => {
      control.setValue(toCardExpiry(month));
      control.markAsDirty();
    });
  }
}
