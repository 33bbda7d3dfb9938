import { computed, Directive, ElementRef, inject, input, output } from '@angular/core';
import type { Attributes } from '../attributes-directive';
import { focusField } from '../focus-field';
import type { KitEvent } from '../kit-event';
import { toCssSize } from '../to-css-size';

/** The field of an editor, without label and error. `kpt-editor` binds its inputs and outputs by their names. */
@Directive({ host: { '[style.width]': 'shownWidth()', '[attr.title]': 'hint() || null' } })
export abstract class EditorPart {
  readonly value = input<unknown>();
  readonly readOnly = input(false);
  readonly disabled = input(false);
  readonly valid = input(true);
  /** What is wrong with the value. The parent shows it, in an element with the id `messageId`. */
  readonly message = input('');
  readonly messageId = input<string | null>(null);
  /** The field's name for screen readers. */
  readonly label = input('');
  readonly hint = input<string | null>('');
  readonly width = input<string | number>();

  /** The value has changed, and may change further. */
  readonly changed = output<KitEvent>();
  /** The value has changed and is complete. */
  readonly chosen = output<KitEvent>();
  readonly focusIn = output<KitEvent>();
  /** Why what was typed or picked is no valid value, "" where there is no reason to show; null when that is over. */
  readonly refused = output<string | null>();

  readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected readonly shownWidth = computed(() => toCssSize(this.width()));
  /** What screen readers are told about the field. */
  protected readonly spoken = computed<Attributes>(() => ({
    'aria-label': this.label() || null,
    'aria-invalid': !this.valid(),
    'aria-describedby': this.messageId(),
  }));

  focus(): void {
    void focusField(this.element);
  }

  /** Called when the host sets a value, which replaces a refused one. */
  forgetRefused(): void {
    // Only some kinds refuse values.
  }

  protected tellChange(value: unknown, event?: Event): void {
    this.changed.emit({ ...this.about(event), value, previousValue: this.value() });
  }

  protected about(event?: Event): KitEvent {
    return { element: this.element, component: this, ...(event && { event }) };
  }
}
