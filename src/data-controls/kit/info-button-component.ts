/*
 * Draws an info button that opens a dialog with a title, an optional icon and a text given as
 * HTML. The text is prepared once at the start, and `isOpen` alone decides whether the dialog
 * shows.
 */
import { Component, computed, inject, input, type OnInit, signal } from '@angular/core';
import { DomSanitizer, type SafeHtml } from '@angular/platform-browser';
import { cleanHtml } from './clean-html';
import { DialogComponent } from './dialog-component';
import { KitIconComponent } from './kit-icon-component';

/** Opens an explanation of a field. */
@Component({
  selector: 'kpt-info-button',
  imports: [DialogComponent, KitIconComponent],
  template: `
    <button
      type="button"
      class="kpt-icon-button"
      [title]="title()"
      [attr.aria-label]="title() || dialogTitle() || 'More information'"
      (click)="$event.stopPropagation(); isOpen.set(true)"
    >
      <kpt-kit-icon icon="fas fa-info-circle using-dialog" />
    </button>
    <kpt-dialog
      [visible]="isOpen()"
      [heading]="dialogTitle()"
      [showCloseButton]="false"
      [width]="width()"
      [maxWidth]="maxWidth()"
      [toolbarItems]="[{ options: { text: 'OK', type: 'default', onClick: close } }]"
      (dismissed)="close()"
    >
      <div class="icon-and-words">
        @if (iconClass()) {
          <kpt-kit-icon class="large" [icon]="iconClass()" />
        }
        <div [innerHTML]="html()"></div>
      </div>
    </kpt-dialog>
  `,
})
export class InfoButtonComponent implements OnInit {
  readonly title = input('');
  readonly dialogTitle = input('');
  readonly dialogHtmlText = input('');
  readonly width = input(550);
  readonly iconClass = input<string>();

  protected readonly isOpen = signal(false);
  protected readonly html = signal<SafeHtml>('');
  /**
   * The default of 550 stays 550, while a width of 1400 is held to 1000.
   */
  protected readonly maxWidth = computed(() => Math.min(this.width(), 1000));
  private readonly sanitizer = inject(DomSanitizer);

  /** Reads the text once. */
  ngOnInit(): void {
    // Inputs have no values from the host before ngOnInit. The bypass turns off Angular's own
    // sanitizing, so the page gets exactly what cleanHtml() returns, and that call must stay in
    // front of it.
    this.html.set(this.sanitizer.bypassSecurityTrustHtml(cleanHtml(this.dialogHtmlText())));
  }

  /**
   * An arrow function, because the toolbar gets `close` as a bare callback and a method would lose
   * its `this` there.
   */
  protected readonly close = (): void => {
    this.isOpen.set(false);
  };
}
