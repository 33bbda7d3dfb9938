import {
  afterRenderEffect,
  Component,
  computed,
  type ElementRef,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { closeOutline } from 'ionicons/icons';
import { ButtonComponent, type ButtonType } from './button-component';
import type { KitEvent } from './kit-event';
import { KitIconComponent } from './kit-icon-component';
import { PopupDirective } from './popup-directive';
import { toCssSize } from './to-css-size';

/** A button at the foot of a dialog. */
export interface ToolbarItem {
  readonly key?: string;
  readonly widget?: string;
  readonly toolbar?: 'bottom';
  readonly location?: 'before' | 'center' | 'after';
  /** "auto": in the menu while the row has no room for all buttons. */
  readonly locateInMenu?: 'auto' | 'always' | 'never';
  readonly options: { text: string; type?: ButtonType; disabled?: boolean; onClick?: (event: KitEvent) => void };
}

type Size = string | number;
let dialogs = 0;

/** A modal dialog. The page gets the focus back when it closes. */
@Component({
  selector: 'kpt-dialog',
  imports: [ButtonComponent, IonIcon, KitIconComponent, PopupDirective],
  template: `
    <dialog
      #dialog
      class="kpt-dialog"
      [class]="classList()"
      [attr.aria-labelledby]="heading() ? id : null"
      [style.width]="toDialogSize(width())"
      [style.maxWidth]="toCssSize(maxWidth())"
      [style.height]="toDialogSize(height())"
      [style.maxHeight]="toCssSize(maxHeight())"
      (cancel)="$event.preventDefault(); $event.cancelable && dismissed.emit()"
      (close)="close()"
    >
      @if (heading() || showCloseButton()) {
        <header>
          <h2 [id]="id">{{ heading() }}</h2>
          @if (showCloseButton()) {
            <button type="button" aria-label="Close" (click)="dismissed.emit()">
              <ion-icon [icon]="icons.closeOutline" aria-hidden="true" />
            </button>
          }
        </header>
      }
      <div class="popup-body-content"><ng-content /></div>
      @if (toolbarItems().length > 0) {
        <footer #foot>
          @for (item of buttons(); track item) {
            <kpt-button
              [class]="item.location ?? 'after'"
              [text]="item.options.text"
              [type]="item.options.type ?? 'normal'"
              [disabled]="item.options.disabled ?? false"
              (pressed)="item.options.onClick?.($event)"
            />
          }
          @if (menu().length > 0) {
            <kpt-button
              #more
              class="after more"
              stylingMode="text"
              [elementAttr]="{ 'aria-label': 'More', 'aria-expanded': isMenuOpen() }"
              (pressed)="isMenuOpen.set(!isMenuOpen())"
            >
              <kpt-kit-icon icon="fa-ellipsis" />
            </kpt-button>
            <div class="kpt-options" [kptPopup]="more.element" placement="bottom-end" [(isOpen)]="isMenuOpen">
              @for (item of menu(); track item) {
                <button type="button" [disabled]="item.options.disabled" (click)="choose(item, $event)">
                  {{ item.options.text }}
                </button>
              }
            </div>
          }
        </footer>
      }
    </dialog>
  `,
})
export class DialogComponent {
  readonly visible = input(false);
  readonly heading = input('');
  readonly showCloseButton = input(true);
  readonly width = input<Size>('auto');
  readonly maxWidth = input<Size>('');
  readonly height = input<Size>('auto');
  readonly maxHeight = input<Size>('80vh');
  readonly classList = input('');
  readonly toolbarItems = input<readonly ToolbarItem[]>([]);
  /** The close button or Escape was pressed. The host decides whether to close. */
  readonly dismissed = output();
  /** The dialog has closed. */
  readonly hidden = output();

  protected readonly id = `dialog-${String(++dialogs)}`;
  protected readonly toCssSize = toCssSize;
  /** Empty for "auto": the browser then makes the dialog as large as its content. */
  protected readonly toDialogSize = (size: Size) => (size === 'auto' ? '' : toCssSize(size));
  private readonly dialog = viewChild.required<ElementRef<HTMLDialogElement>>('dialog');
  private readonly foot = viewChild<ElementRef<HTMLElement>>('foot');
  /** Changes with each closing, so that the effect below opens the dialog again if the host keeps it visible. */
  private readonly closings = signal(0);
  private readonly isNarrow = signal(false);
  protected readonly isMenuOpen = signal(false);
  protected readonly menu = computed(() =>
    this.toolbarItems().filter(
      ({ locateInMenu }) => locateInMenu === 'always' || (locateInMenu === 'auto' && this.isNarrow()),
    ),
  );
  protected readonly buttons = computed(() => this.toolbarItems().filter((item) => !this.menu().includes(item)));
  protected readonly icons = { closeOutline };

  constructor() {
    afterRenderEffect(() => {
      const dialog = this.dialog().nativeElement;
      this.closings();
      if (this.visible() === dialog.open) return;
      if (this.visible()) dialog.showModal();
      else dialog.close();
    });
    afterRenderEffect((onCleanup) => {
      const foot = this.foot()?.nativeElement;
      if (!foot) return;
      let needed = 0;
      const observer = new ResizeObserver(([entry]) => {
        if (!foot.querySelector('.more')) needed = widthOfRow(foot);
        this.isNarrow.set(needed > (entry?.contentRect.width ?? 0));
      });
      observer.observe(foot);
      onCleanup(() => {
        observer.disconnect();
      });
    });
  }

  protected choose(item: ToolbarItem, event: Event): void {
    this.isMenuOpen.set(false);
    item.options.onClick?.({ element: event.currentTarget as HTMLElement, component: this, event });
  }

  protected close(): void {
    if (this.visible()) this.dismissed.emit(); // Escape pressed twice closes a dialog without asking
    this.hidden.emit();
    this.closings.update((count) => count + 1);
  }
}

function widthOfRow(row: HTMLElement): number {
  const gap = parseFloat(getComputedStyle(row).columnGap) || 0;
  return [...row.children].reduce((sum, { clientWidth }) => sum + clientWidth + gap, -gap);
}
