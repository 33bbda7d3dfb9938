import { type AbstractControl, FormArray, type FormGroup } from '@angular/forms';
import { patchFormValues } from './patch-form';

/** Rows of a form that come and go. A row that stays keeps its controls, and so its place on the screen. */
export abstract class RowListFormModel<T, Row extends { [Name in keyof Row]: AbstractControl }> {
  readonly array = new FormArray<FormGroup<Row>>([]);

  /** A field that the value lacks gets what stands for "nothing" in it. */
  protected abstract buildRow(value: Partial<T>, isFirst: boolean): FormGroup<Row>;

  update(list: readonly Partial<T>[] | null | undefined): void {
    const values = list ?? [];
    while (this.array.length > values.length) this.array.removeAt(-1);
    values.forEach((value, index) => {
      const kept = this.array.controls[index];
      if (kept) patchFormValues(kept, this.buildRow(value, index === 0).getRawValue());
      else this.add(value);
    });
  }

  add(value: Partial<T>): void {
    this.array.push(this.buildRow(value, this.array.length === 0));
  }
}
