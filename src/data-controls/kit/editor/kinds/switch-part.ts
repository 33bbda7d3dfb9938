import { Component, computed, input } from '@angular/core';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { EditorPart } from '../editor-part';

@Component({
  selector: 'kpt-switch',
  imports: [IonToggle],
  template: `
    <ion-toggle
      labelPlacement="end"
      justify="start"
      [checked]="isOn()"
      [disabled]="disabled() || readOnly()"
      (ionChange)="tellChange($event.detail.checked, $event)"
      ><span class="unseen">{{ label() }}</span
      >{{ isOn() ? switchedOnText() : switchedOffText() }}</ion-toggle
    >
  `,
})
export class SwitchPart extends EditorPart {
  readonly switchedOnText = input('Yes');
  readonly switchedOffText = input('No');

  protected readonly isOn = computed(() => Boolean(this.value()));
}
