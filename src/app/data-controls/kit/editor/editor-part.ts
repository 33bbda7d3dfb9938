import { computed, Directive, ElementRef, inject, input, output } from '@angular/core';
import type { Attributes } from '../attributes-directive';
import { focusField } from '../focus-field';
import type { KitEvent } from '../kit-event';
import { toCssSize } from '../to-css-size';

/**
 * What is typed or chosen in: one kind of editor, without label and error. It gets each input from whoever places it; in
 * `kpt-editor` that is the setting of the same name, and an output that is named like one of the editor's goes straight on.
 */
@Directive({ host: { '[style.width]': 'shownWidth()', '[attr.title]': 'hint() || null' } })
export abstract class EditorPart {
  readonly value = input<unknown>();
  readonly readOnly = input(false);
  readonly disabled = input(false);
  readonly valid = input(true);
  /** What is wrong; whoever places the part shows it, in the element with the id `messageId`. */
  readonly message = input('');
  readonly messageId = input<string | null>(null);
  /** The field's name for people who don't see its label. */
  readonly label = input('');
  readonly hint = input<string | null>('');
  readonly width = input<string | number>();

  /** The person has changed the value. */
  readonly changed = output<KitEvent>();
  /** The same, where there is no more to come: it needn't wait. */
  readonly chosen = output<KitEvent>();
  readonly focusIn = output<KitEvent>();
  /** Why no value can be made of what was typed or picked, in words if there are any; null when that is over. */
  readonly refused = output<string | null>();

  readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected readonly shownWidth = computed(() => toCssSize(this.width()));
  /** For whoever hears the field instead of seeing it. */
  protected readonly spoken = computed<Attributes>(() => ({
    'aria-label': this.label() || null,
    'aria-invalid': !this.valid(),
    'aria-describedby': this.messageId(),
  }));

  focus(): void {
    void focusField(this.element);
  }

  /** The host has set a value, maybe the one that was there: it takes the place of what was refused. */
  forgetRefused(): void {
    // Most kinds refuse nothing.
  }

  protected tellChange(value: unknown, event?: Event): void {
    this.changed.emit({ ...this.about(event), value, previousValue: this.value() });
  }

  protected about(event?: Event): KitEvent {
    return { element: this.element, component: this, ...(event && { event }) };
  }
}
