import {
  afterNextRender,
  afterRenderEffect,
  Component,
  computed,
  ElementRef,
  input,
  output,
  viewChildren,
} from '@angular/core';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { ItemComponent } from '../../item-component';
import type { KitEvent } from '../../kit-event';
import { isSameValue } from '../is-same-value';
import { ItemsPart, type Row } from './items-part';

@Component({
  selector: 'kpt-radio-group',
  imports: [IonRadio, IonRadioGroup, ItemComponent],
  template: `
    <ion-radio-group
      [value]="value()"
      [compareWith]="isSameValue"
      [class]="radioGroupLayout()"
      [attr.aria-label]="label() || null"
      [attr.aria-describedby]="messageId()"
      (ionChange)="choose($event.detail.value, $event)"
    >
      @for (row of rows(); track row.index) {
        <ion-radio
          #radio
          mode="md"
          labelPlacement="end"
          justify="start"
          [value]="row.key"
          [disabled]="isOff(row)"
          (ionFocus)="focusIn.emit(about($event))"
        >
          <kpt-item [item]="row.item" [text]="row.text" [template]="itemTemplate()" />
        </ion-radio>
      }
    </ion-radio-group>
  `,
})
export class RadioGroupPart extends ItemsPart {
  readonly radioGroupLayout = input<'horizontal' | 'vertical'>('horizontal');

  readonly emitObjectChange = output<KitEvent>();
  readonly contentReadyEvent = output<KitEvent>();

  protected readonly isSameValue = isSameValue;
  /** All items, in the host's order. */
  protected override readonly rows = computed(() =>
    (this.items() ?? this.dataSource() ?? []).map((item, i) => this.toRow(item, i)),
  );

  private readonly radios = viewChildren<unknown, ElementRef<HTMLIonRadioElement>>('radio', { read: ElementRef });

  constructor() {
    super();
    // Sets the radio that Tab reaches. Ionic does so only once, before later rows are there.
    afterRenderEffect(() => {
      const rows = this.rows().filter((row) => !this.isOff(row));
      const first = rows.find(({ key }) => isSameValue(key, this.value())) ?? rows[0];
      for (const [i, { nativeElement: radio }] of this.radios().entries()) {
        void radio.setButtonTabindex(i === first?.index ? 0 : -1);
      }
    });
    afterNextRender(() => {
      this.contentReadyEvent.emit(this.about());
    });
  }

  protected isOff(row: Row): boolean {
    return this.disabled() || this.readOnly() || row.isOff;
  }

  protected choose(value: unknown, event: Event): void {
    const record = { ...this.about(event), value, previousValue: this.value() };
    this.changed.emit(record);
    this.emitObjectChange.emit(record);
  }
}
