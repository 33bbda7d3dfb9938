/*
 * Wraps an Ionic button: the type and the styling mode are turned into Ionic's fill and colour,
 * and a click goes out as `pressed` with the element, this component and the browser's event.
 */
import { Component, computed, ElementRef, inject, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { type Attributes, AttributesDirective } from './attributes-directive';
import type { KitEvent } from './kit-event';
import { toCssSize } from './to-css-size';

/**
 * 'normal' and 'outline' look the same here. 'default' differs from them only in being solid when
 * contained; 'danger' and 'success' also bring a colour.
 */
export type ButtonType = 'default' | 'normal' | 'outline' | 'danger' | 'success';
export type ButtonStyle = 'contained' | 'outlined' | 'text';

/** Shows `text`, or the element's content. */
@Component({
  selector: 'kpt-button',
  imports: [AttributesDirective, IonButton],
  template: `
    <ion-button
      size="small"
      [fill]="fill()"
      [color]="color()"
      [disabled]="disabled()"
      [title]="hint()"
      [class]="classList()"
      [style.height]="toCssSize(height())"
      [kptAttributes]="elementAttr()"
      (click)="pressed.emit({ element, component: this, event: $event })"
    >
      {{ text() }}<ng-content />
    </ion-button>
  `,
})
export class ButtonComponent {
  readonly text = input('');
  readonly type = input<ButtonType>('normal');
  readonly stylingMode = input<ButtonStyle>('contained');
  readonly disabled = input(false);
  readonly hint = input('');
  readonly classList = input('');
  readonly height = input<string | number>();
  readonly elementAttr = input<Attributes>();
  readonly pressed = output<KitEvent>();

  /**
   * The `kpt-button` element itself, not the `ion-button` inside it.
   */
  readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /**
   * A template sees only members of its class, so the imported function needs a field.
   */
  protected readonly toCssSize = toCssSize;
  /**
   * The 'text' style wins over any type. 'contained' gives 'solid' for 'danger' but 'outline' for
   * 'normal', and 'outlined' gives 'outline' for each type.
   */
  protected readonly fill = computed(() => {
    if (this.stylingMode() === 'text') return 'clear';
    const isQuiet = this.stylingMode() === 'outlined' || ['normal', 'outline'].includes(this.type());
    return isQuiet ? 'outline' : 'solid';
  });
  /** Undefined for Ionic's default: blue, and grey while disabled. Any named colour would stay while disabled. */
  protected readonly color = computed(() =>
    !this.disabled() && (this.type() === 'danger' || this.type() === 'success') ? this.type() : undefined,
  );
}
