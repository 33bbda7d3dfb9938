/*
 * Shows any value as a tick by its truthiness and reports a click as true or false. The parent has
 * to pass the new value back in, since the part stores nothing. Read-only boxes are drawn as
 * disabled.
 */
import { Component, computed, output } from '@angular/core';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import type { KitEvent } from '../../kit-event';
import { EditorPart } from '../editor-part';

@Component({
  selector: 'kpt-check-box',
  imports: [IonCheckbox],
  template: `
    <ion-checkbox
      labelPlacement="end"
      justify="start"
      [checked]="isChecked()"
      [disabled]="disabled() || readOnly()"
      [class.wrong]="!valid()"
      (ionChange)="choose($event.detail.checked, $event)"
      >{{ label() }}</ion-checkbox
    >
  `,
})
export class CheckBoxPart extends EditorPart {
  readonly emitObjectChange = output<KitEvent>();

  protected readonly isChecked = computed(() => Boolean(this.value()));

  protected choose(value: boolean, event: Event): void {
    // `isChecked()` still follows the old input here, so it gives the previous state, with null
    // reported as false.
    const record = { ...this.about(event), value, previousValue: this.isChecked() };
    this.changed.emit(record);
    this.emitObjectChange.emit(record);
  }
}
