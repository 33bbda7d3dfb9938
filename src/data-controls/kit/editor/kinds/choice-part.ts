import {
  ApplicationRef,
  computed,
  Directive,
  effect,
  type ElementRef,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  type TemplateRef,
  untracked,
  viewChild,
} from '@angular/core';
import type { Attributes } from '../../attributes-directive';
import { identify } from '../../identify';
import type { KitEvent } from '../../kit-event';
import type { DropDownOptions } from '../../popup-directive';
import type { Search } from '../../query';
import { type FieldPath, readField } from '../../read-field';
import { ItemsPart, type Row } from './items-part';

/** The base of fields with a list below, which shows what matches the typed text. */
@Directive({ host: { '(focusout)': 'leave($event)' } })
export abstract class ChoicePart extends ItemsPart {
  readonly placeholder = input<string>();
  readonly inputAttr = input<Attributes>();
  readonly searchExpr = input<readonly string[] | string>(['this']);
  readonly searchMode = input<Search['mode']>('contains');
  readonly searchTimeout = input<number | null>(null);
  readonly minSearchLength = input(0);
  readonly dropdownOptions = input<DropDownOptions>();
  readonly popupWidth = input<string | number>(400);
  readonly groupTemplate = input<TemplateRef<unknown> | null>(null);
  readonly itemTemplateClass = input('');

  readonly selectionChanged = output<KitEvent>();
  readonly focusedOut = output<unknown>();

  readonly isOpen = signal(false);
  /**
   * The text in the field: the chosen item's name, or what is being typed. A name that loads late doesn't replace typed
   * text.
   */
  readonly text = linkedSignal<{ value: unknown; shown: string }, string>({
    source: () => ({ value: this.value(), shown: this.shownText() }),
    computation: ({ value, shown }, before) => {
      if (!before || shown === before.source.shown) return before?.value ?? shown;
      const isTyped = before.value !== before.source.shown;
      return isTyped && value === before.source.value ? before.value : shown;
    },
  });

  protected abstract readonly shownText: () => string;
  /** The chosen items' keys. */
  protected readonly keys = computed<readonly unknown[]>(() => {
    const value = this.value();
    if (value === null || value === undefined || value === '') return [];
    return Array.isArray(value) ? value : [value];
  });
  protected readonly isOff = computed(() => this.disabled() || this.readOnly());
  protected readonly attributes = computed<Attributes>(() => ({ ...this.spoken(), ...this.inputAttr() }));
  /** Whether the list stays open when somebody clicks beside it. */
  protected readonly staysOpen = computed(() => false);
  protected readonly popupOptions = computed<DropDownOptions>(() => ({
    width: this.popupWidth(),
    maxHeight: 360,
    hideOnOutsideClick: !this.staysOpen(),
    ...this.dropdownOptions(),
  }));
  /** Whether Enter takes the typed text itself, unless the arrow keys have moved to a row. */
  protected readonly takesText = computed(() => false);
  protected readonly hasMoved = signal(false);

  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');
  private readonly app = inject(ApplicationRef);
  private readonly sought = signal('');
  private readonly isLate = signal(false);
  /** Whether the list doesn't match the typed text yet. */
  protected readonly isBehind = computed(() => this.isLate() || this.dxDataSource().isLoading());
  /** Items met so far, by key: a chosen item may be on none of the loaded pages. */
  private readonly met = linkedSignal<unknown, ReadonlyMap<unknown, unknown>>({
    source: this.dxDataSource,
    computation: () => new Map(),
  });
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor() {
    super();
    effect(() => {
      const [source, text] = [this.dxDataSource(), this.sought()];
      if (!this.isOpen()) return;
      const search = text && text.length >= this.minSearchLength() ? this.toSearch(text) : null;
      untracked(() => {
        source.ask({ search });
      });
    });
    effect((onCleanup) => {
      const { store } = this.dxDataSource();
      const unknown = this.keys().filter((key) => untracked(() => this.findItem(key)) === undefined);
      const answers = unknown.map((key) =>
        store.byKey(key).subscribe({
          next: (item) => {
            if (item !== undefined) this.remember(item);
          },
          error: () => undefined, // the item is shown without a name
        }),
      );
      onCleanup(() => {
        for (const answer of answers) answer.unsubscribe();
      });
    });
    this.element.addEventListener(
      'keydown',
      (event) => {
        if (event.target === this.field().nativeElement) this.beforeKey(event);
      },
      true,
    );
  }

  override focus(): void {
    this.field().nativeElement.focus();
  }

  /** Called when Enter is pressed or the field is left after typing. */
  protected abstract takeText(text: string, event: Event): void;

  protected findItem(key: unknown): unknown {
    return this.keyField() === 'this' ? key : this.met().get(identify(key));
  }

  protected remember(...items: readonly unknown[]): void {
    const met = items.map((item) => [identify(readField(item, this.keyField())), item] as const);
    this.met.update((before) => new Map([...before, ...met]));
  }

  protected nameOf(key: unknown): string {
    const item = this.findItem(key);
    return item === undefined ? '' : this.textOf(item);
  }

  protected type(text: string): void {
    this.text.set(text);
    this.hasMoved.set(false);
    clearTimeout(this.timer);
    const timeout = this.searchTimeout();
    if (!timeout) {
      this.seek(text);
      return;
    }
    this.isLate.set(true);
    this.timer = setTimeout(() => {
      this.seek(text);
    }, timeout);
  }

  protected open(): void {
    if (!this.isOff()) this.isOpen.set(true);
  }

  protected toggle(): void {
    this.focus();
    if (this.isOpen()) this.close();
    else this.open();
  }

  protected close(): void {
    clearTimeout(this.timer);
    this.seek('');
    this.isOpen.set(false);
    this.text.set(this.shownText());
  }

  protected choose(row: Row, event: Event): void {
    this.remember(row.item);
    this.write(row.key, event);
    this.close();
  }

  protected write(value: unknown, event?: Event): void {
    this.tellChange(value, event);
    this.selectionChanged.emit({ ...this.about(event), value, previousValue: this.value() });
  }

  protected clear(event: Event): void {
    this.write(null, event);
    this.close();
    this.focus();
  }

  protected leave(event: FocusEvent): void {
    if (this.element.contains(event.relatedTarget as Node | null)) return;
    // the whole window has lost the focus, and will give it back to this field
    if (document.activeElement === event.target) return;
    if (this.text() !== this.shownText()) this.takeText(this.text(), event);
    this.close();
    this.focusedOut.emit(this.value());
  }

  /** Draws the page now, so that the key or click being handled sees the effect of the one just before it. */
  protected catchUp(): void {
    this.app.tick();
  }

  /**
   * Runs before the list handles a key. Where Enter would take the typed text, the first arrow key chooses the list's
   * first row instead of moving past it, because the list marks that row from the start.
   */
  private beforeKey(event: KeyboardEvent): void {
    this.catchUp();
    if (!this.isOpen() || (event.key !== 'ArrowDown' && event.key !== 'ArrowUp')) return;
    if (this.takesText() && !this.hasMoved()) {
      event.preventDefault();
      event.stopPropagation();
    }
    this.hasMoved.set(true);
  }

  private seek(text: string): void {
    this.isLate.set(false);
    this.sought.set(text);
  }

  private toSearch(text: string): Search {
    const fields = [this.searchExpr()].flat().map((field): FieldPath => (field === 'this' ? this.textField() : field));
    return { text, fields, mode: this.searchMode() };
  }
}
