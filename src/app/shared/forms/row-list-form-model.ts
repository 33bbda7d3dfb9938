import { computed, type Signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { type AbstractControl, FormArray, type FormGroup } from '@angular/forms';
import { switchMap } from 'rxjs';
import { patchFormValues } from './patch-form';

/** Rows that can be added and removed. `update` reuses them, so that they aren't drawn again. */
export abstract class RowListFormModel<T, Row extends { [Name in keyof Row]: AbstractControl }> {
  readonly array = new FormArray<FormGroup<Row>>([]);

  /** Builds a row. Fields that `value` lacks are empty. */
  protected abstract buildRow(value: Partial<T>, isFirst: boolean): FormGroup<Row>;

  update(list: readonly Partial<T>[] | null | undefined): void {
    const values = list ?? [];
    while (this.array.length > values.length) this.array.removeAt(-1);
    values.forEach((value, index) => {
      const kept = this.array.controls[index];
      if (kept) patchFormValues(kept, this.getUpdate(value, index === 0));
      else this.add(value);
    });
  }

  add(value: Partial<T>): void {
    this.array.push(this.buildRow(value, this.array.length === 0));
  }

  remove(index: number): void {
    if (index < this.array.length) this.array.removeAt(index);
  }

  /** What `update` writes into an existing row. */
  protected getUpdate(value: Partial<T>, isFirst: boolean): object {
    return this.buildRow(value, isFirst).getRawValue();
  }
}

/** A model's present rows. */
export function rowsOf<Row extends AbstractControl>(
  model: Signal<{ readonly array: FormArray<Row> }>,
): Signal<readonly Row[]> {
  const change = toSignal(toObservable(model).pipe(switchMap(({ array }) => array.events)));
  return computed(() => {
    change();
    return [...(model().array.controls as Row[])];
  });
}
