/*
 * Wraps a rich text editor that is loaded on demand, and keeps its HTML in step with the control's
 * value. `open` creates the editor after the first render and puts it into the `editor` signal,
 * which sets off the two effects: one writes the control's value into the editor, the other passes
 * on attributes and whether it can be edited. Edits come back through `onUpdate`, and `written`
 * keeps the two directions from echoing each other. While somebody types a mention, the editor
 * sets `offer`, which opens the list of suggestions, and `steer` handles the keys for it.
 */
import { Toolbar, ToolbarWidget } from '@angular/aria/toolbar';
import {
  afterNextRender,
  Component,
  computed,
  DestroyRef,
  effect,
  type ElementRef,
  inject,
  input,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { IonSkeletonText } from '@ionic/angular/ion-skeleton-text';
import type { Attributes } from '../../attributes-directive';
import { cleanHtml } from '../../clean-html';
import type { KitEvent } from '../../kit-event';
import { PopupDirective } from '../../popup-directive';
import { isFound } from '../../query';
import { asText, type FieldPath, readField } from '../../read-field';
import { toCssSize } from '../../to-css-size';
import { EditorPart } from '../editor-part';
import type { Mentioned, Offer, openRichText } from '../rich-text';

type Editor = ReturnType<typeof openRichText>;
interface Format {
  readonly name: string;
  readonly sign: string;
  /** The name of the format in the editor library. */
  readonly type: string;
  readonly toggle: (chain: ReturnType<Editor['chain']>) => { run(): boolean };
}

/**
 * `type` must be the name that the editor's `isActive` knows, or the button never shows as
 * pressed. `name` must be unique, since the toolbar tracks its buttons by it.
 */
const formats: readonly Format[] = [
  { name: 'Bold', sign: '<b>B</b>', type: 'bold', toggle: (chain) => chain.toggleBold() },
  { name: 'Italic', sign: '<i>I</i>', type: 'italic', toggle: (chain) => chain.toggleItalic() },
  { name: 'Underline', sign: '<u>U</u>', type: 'underline', toggle: (chain) => chain.toggleUnderline() },
  { name: 'List', sign: '•', type: 'bulletList', toggle: (chain) => chain.toggleBulletList() },
  { name: 'Numbered list', sign: '1.', type: 'orderedList', toggle: (chain) => chain.toggleOrderedList() },
];

/** Formatted text. Suggests people or things to mention after the marker. */
@Component({
  selector: 'kpt-html-editor',
  imports: [IonSkeletonText, PopupDirective, Toolbar, ToolbarWidget],
  host: { '[hidden]': '!visible()' },
  template: `
    <div class="kpt-rich-text" [class.fixed]="isFixed()" [style.height]="toCssSize(height())">
      <div #page class="text" [class.empty]="isEmpty()" [attr.data-placeholder]="placeholder()">
        @if (!isReady()) {
          <ion-skeleton-text />
        }
      </div>
      @if (isReady() && !isFixed()) {
        <div ngToolbar [attr.aria-label]="'Format ' + label()">
          @for (format of formats; track format.name) {
            <button
              ngToolbarWidget
              type="button"
              class="kpt-icon-button"
              [title]="format.name"
              [attr.aria-label]="format.name"
              [attr.aria-pressed]="formatsHere().includes(format)"
              [innerHTML]="format.sign"
              (pointerdown)="$event.preventDefault()"
              (click)="toggle(format)"
            ></button>
          }
        </div>
      }
    </div>
    <ul class="kpt-options" role="listbox" aria-label="Mention" [kptPopup]="place" [isOpen]="offer() !== null">
      @for (item of offer()?.items; track item.id) {
        <li
          role="option"
          [attr.aria-selected]="$index === active()"
          (pointerdown)="$event.preventDefault(); offer()?.choose(item)"
        >
          {{ item.label }}
        </li>
      }
    </ul>
  `,
})
export class HtmlEditorPart extends EditorPart {
  readonly placeholder = input<string>();
  readonly height = input<string | number>();
  readonly visible = input(true);
  readonly marker = input('@');
  readonly mentionDataSource = input<readonly unknown[]>();
  readonly valueExpr = input<FieldPath>('key');
  readonly displayExpr = input<FieldPath>('name');
  readonly searchExpr = input<readonly string[] | string>(['this']);

  readonly textLeft = output<KitEvent>();
  readonly contentReadyEvent = output<KitEvent>();

  protected readonly toCssSize = toCssSize;
  protected readonly isReady = signal(false);
  protected readonly isEmpty = signal(true);
  protected readonly isFixed = computed(() => this.disabled() || this.readOnly());
  protected readonly formats = formats;
  /** The formats of the text at the cursor. */
  protected readonly formatsHere = signal<readonly Format[]>([]);
  /**
   * Null means that nothing is being mentioned, which keeps the list closed.
   */
  protected readonly offer = signal<Offer | null>(null);
  protected readonly active = signal(0);
  /**
   * Stands in for an element as the popup's anchor. The position is asked for anew with each call,
   * so it follows the current offer; without one it is an empty rectangle.
   */
  protected readonly place = { getBoundingClientRect: () => this.offer()?.getPlace() ?? new DOMRect() };
  private readonly page = viewChild.required<ElementRef<HTMLElement>>('page');
  private readonly editor = signal<Editor | undefined>(undefined);
  /**
   * The HTML last exchanged with the editor, in either direction. It starts empty, like the
   * editor's content, so an empty value needs no first write.
   */
  private written = '';

  constructor() {
    super();
    const destroyRef = inject(DestroyRef);
    // The editor needs the rendered `page` element, which doesn't exist yet in the constructor.
    afterNextRender(() => void this.open(destroyRef));
    effect(() => {
      // Both signals are read before the early return, so the effect depends on both and runs
      // again once the editor has loaded.
      const [editor, html] = [this.editor(), asText(this.value())];
      if (!editor || html === this.written) return;
      // Keeps the value as the control has it, not the cleaned HTML, because the next comparison
      // is made with the control's value.
      this.written = html;
      // Without `emitUpdate: false` the host's own value would be reported back to it as a change
      // by the user.
      editor.commands.setContent(cleanHtml(html), { emitUpdate: false });
      untracked(() => {
        this.isEmpty.set(editor.isEmpty);
      });
    });
    effect(() => {
      const field: Attributes = { role: 'textbox', 'aria-multiline': 'true', ...this.spoken() };
      // Leaves out null and undefined, which `String` would turn into the attribute texts "null"
      // and "undefined".
      const attributes = Object.fromEntries(
        Object.entries(field).flatMap(([name, value]) =>
          value === null || value === undefined ? [] : [[name, String(value)]],
        ),
      );
      this.editor()?.setOptions({ editorProps: { attributes } });
      this.editor()?.setEditable(!this.isFixed(), false);
    });
  }

  override focus(): void {
    this.editor()?.commands.focus();
  }

  protected toggle({ toggle }: Format): void {
    // Returns the focus to the text first, so that the format applies at the cursor and typing can
    // go on. Before the editor has loaded nothing happens.
    const chain = this.editor()?.chain().focus();
    if (chain) toggle(chain).run();
  }

  private async open(destroyRef: DestroyRef): Promise<void> {
    const { openRichText } = await import('../rich-text');
    // The component may have been destroyed during the import; an editor created then would never
    // be cleaned up.
    if (destroyRef.destroyed) return;
    this.isReady.set(true);
    // The marker is read once, so a later change of it doesn't reach the editor, whereas `find`
    // reads its inputs at each search. The content starts empty because the effect in the
    // constructor fills it in.
    const editor = openRichText({
      element: this.page().nativeElement,
      content: '',
      marker: this.marker(),
      find: (query) => this.find(query),
      offer: (offer) => {
        this.offer.set(offer);
        this.active.set(0);
      },
      onKey: (event) => this.steer(event),
      onUpdate: (html) => {
        this.isEmpty.set(!html);
        // Must be noted before the change is told. Otherwise the value that comes back would look
        // new and be set again, disturbing the cursor while somebody types.
        this.written = html;
        this.tellChange(html);
      },
      onFocus: (event) => {
        this.focusIn.emit(this.about(event));
      },
      onBlur: (event) => {
        this.textLeft.emit(this.about(event));
      },
    });
    destroyRef.onDestroy(() => {
      editor.destroy();
    });
    // Transactions include mere cursor moves, so the toolbar also follows the cursor when the text
    // stays the same.
    editor.on('transaction', () => {
      this.formatsHere.set(formats.filter(({ type }) => editor.isActive(type)));
    });
    this.editor.set(editor);
    this.contentReadyEvent.emit(this.about());
  }

  private find(text: string): Mentioned[] {
    const fields = this.searchExpr();
    // The word "this" stands for the displayed text and may come alone or as the first entry of a
    // list. Both tests are needed, since the first element of the plain string is only the letter
    // "t".
    const isPlain = fields === 'this' || fields[0] === 'this';
    const search = { text, fields: isPlain ? [this.displayExpr()] : [fields].flat(), mode: 'contains' } as const;
    return (this.mentionDataSource() ?? [])
      .filter((item) => isFound(item, search))
      .slice(0, 8)
      .map((item) => ({
        id: asText(readField(item, this.valueExpr())),
        label: asText(readField(item, this.displayExpr())),
      }));
  }

  private steer(event: KeyboardEvent): boolean {
    const offer = this.offer();
    if (!offer) return false;
    // Going up is written as a step of one less than the length, which avoids negative numbers:
    // with five suggestions, up from 0 gives (0 + 4) % 5 = 4, the last one.
    const steps: Partial<Record<string, number>> = { ArrowDown: 1, ArrowUp: offer.items.length - 1 };
    const step = steps[event.key];
    if (step) this.active.update((active) => (active + step) % offer.items.length);
    const chosen = event.key === 'Enter' || event.key === 'Tab' ? offer.items[this.active()] : undefined;
    if (chosen) offer.choose(chosen);
    // Tells the editor whether the key was used for the suggestions. Without an offer the answer
    // is false, so Enter and Tab keep their usual meaning in the text.
    return Boolean(step ?? chosen);
  }
}
