import { Component, computed, input } from '@angular/core';
import { IonRange } from '@ionic/angular/ion-range';
import { EditorPart } from '../editor-part';

@Component({
  selector: 'kpt-slider',
  imports: [IonRange],
  template: `
    <ion-range
      [aria-label]="label()"
      [min]="lowest()"
      [max]="highest()"
      [step]="sliderStep() ?? step()"
      [value]="number()"
      [disabled]="disabled() || readOnly()"
      [pin]="isExplained()"
      [pinFormatter]="toLabel"
      [class.no-range]="!showRange()"
      (ionInput)="tellChange($event.detail.value, $event)"
    >
      @if (isExplained()) {
        <span slot="start">{{ toLabel(lowest()) }}</span>
        <span slot="end">{{ toLabel(highest()) }}</span>
      }
    </ion-range>
  `,
})
export class SliderPart extends EditorPart {
  readonly min = input<number | string>();
  readonly max = input<number | string>();
  readonly step = input<number | string>(1);
  readonly sliderStep = input<number | string>();
  readonly showRange = input(true);
  readonly sliderExtraInfo = input(false);
  readonly formatSliderLabel = input<(value: number) => string>();

  protected readonly lowest = computed(() => Number(this.min() ?? 0));
  protected readonly highest = computed(() => Number(this.max() ?? 100));
  protected readonly number = computed(() => Number(this.value() ?? this.lowest()));
  protected readonly isExplained = this.sliderExtraInfo;
  protected readonly toLabel = (value: number): string => this.formatSliderLabel()?.(value) ?? String(value);
}
