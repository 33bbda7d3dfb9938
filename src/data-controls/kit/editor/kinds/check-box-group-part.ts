/*
 * Draws one check box per entry and turns their separate ticks into one list. A tick first updates
 * the entries held here, then the list is built from all of them and sent through `chosen`, while
 * `emitObjectChange` passes on the record of the single box.
 */
import { Component, input, linkedSignal, output } from '@angular/core';
import type { KitEvent } from '../../kit-event';
import { asText } from '../../read-field';
import { EditorPart } from '../editor-part';
import { CheckBoxPart } from './check-box-part';

interface Entry {
  readonly text: string;
  readonly value: unknown;
}

/** The value is a list of the ticked boxes' texts. */
@Component({
  selector: 'kpt-check-box-group',
  imports: [CheckBoxPart],
  host: { role: 'group', '[attr.aria-label]': 'label() || null', '[attr.aria-describedby]': 'messageId()' },
  template: `
    @for (entry of entries(); track $index) {
      <kpt-check-box
        [label]="entry.text"
        [value]="entry.value"
        [disabled]="disabled()"
        [readOnly]="readOnly()"
        [valid]="valid()"
        (changed)="valueCheckboxChanged($index, $event)"
      />
    }
  `,
})
export class CheckBoxGroupPart extends EditorPart {
  readonly items = input<readonly unknown[]>();
  readonly checkboxSources = input<readonly Entry[]>([]);

  readonly emitObjectChange = output<KitEvent>();

  /**
   * Keeps ticks between changes of the inputs, and is rebuilt from them when one it has read
   * changes. With the items 'a' and 'b' and the value ['b'], only 'b' starts ticked. Objects match
   * by identity, not by content.
   */
  protected readonly entries = linkedSignal<readonly Entry[]>(() => {
    const sources = this.checkboxSources();
    if (sources.length > 0) return sources;
    const chosen = this.value();
    return (this.items() ?? []).map((item) => ({
      text: asText(item),
      value: Array.isArray(chosen) && chosen.includes(item),
    }));
  });

  protected valueCheckboxChanged(index: number, event: KitEvent): void {
    this.entries.update((entries) =>
      entries.map((entry, i) => (i === index ? { ...entry, value: event.value } : entry)),
    );
    // Entries made from `items` have the same indexes, so the original item can be reported
    // instead of its text: ticking the second of [7, 8] gives [8], not ['8'].
    const items = this.checkboxSources().length > 0 ? undefined : this.items();
    const ticked = this.entries().flatMap(({ text, value }, i) => (value ? [items ? items[i] : text] : []));
    this.chosen.emit({ ...event, value: ticked, previousValue: this.value() });
    this.emitObjectChange.emit(event);
  }
}
