/*
 * Asks a yes-or-no question in a `kpt-dialog` and tells the host the answer. A button calls
 * `answer`, which hides the dialog and emits; the dialog's `hidden` event then calls
 * `answer(false)`. A dismissal only hides the dialog, so the host gets just that last `false`. A
 * host that acts on `true` must not take the `false` after it for a change of mind.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, Input, input, type OnInit, output, signal, type TemplateRef } from '@angular/core';
import { warningIconClass } from '../../app/base/helpers/warning-icon-class';
import { DialogComponent, type ToolbarItem } from '../kit/dialog-component';
import { KitIconComponent } from '../kit/kit-icon-component';

/** Hosts expect `confirmed` twice: with the answer, and with `false` when the dialog has closed. */
@Component({
  selector: 'kpt-confirm-dialog',
  imports: [DialogComponent, KitIconComponent, NgTemplateOutlet],
  template: `
    <kpt-dialog
      classList="confirm-dialog"
      [visible]="isShown()"
      [heading]="title()"
      [showCloseButton]="showCloseButton()"
      [width]="width()"
      [height]="height()"
      [toolbarItems]="toolbarItems() ?? ownItems()"
      (dismissed)="isShown.set(false)"
      (hidden)="answer(false)"
    >
      <div class="icon-and-words">
        <kpt-kit-icon class="large warning" [icon]="icon()" />
        @if (content(); as template) {
          <ng-container [ngTemplateOutlet]="template" />
        } @else {
          <div [innerHTML]="textHTML()"></div>
        }
      </div>
    </kpt-dialog>
  `,
})
export class ConfirmDialogComponent implements OnInit {
  readonly showCloseButton = input(true);
  readonly title = input('');
  readonly icon = input(warningIconClass);
  readonly textHTML = input('');
  readonly yesBtnText = input('Yes');
  readonly noBtnText = input('No');
  readonly height = input<string | number>('auto');
  readonly width = input<string | number>('auto');
  readonly content = input<TemplateRef<unknown>>();
  /**
   * Items given here replace both the No and the Yes button. They don't reach `answer`, so their
   * own handlers must tell the host what was chosen; closing still emits `false`.
   */
  readonly toolbarItems = input<readonly ToolbarItem[]>();
  readonly confirmed = output<boolean>();
  readonly visibleChange = output<boolean>();

  protected readonly isShown = signal(false);
  protected readonly ownItems = signal<readonly ToolbarItem[]>([]);

  /**
   * A plain property, not a `model`: hosts expect `visibleChange` each time it closes, even if `false` was told
   * already.
   */
  @Input() get visible(): boolean {
    return this.isShown();
  }
  /**
   * Emits nothing itself: after a `false` from the host, the outputs follow once the dialog
   * reports that it is hidden.
   */
  set visible(isVisible: boolean) {
    this.isShown.set(isVisible);
  }

  /** Reads the buttons' texts once. */
  ngOnInit(): void {
    const toItem = (key: string, text: string, type: 'outline' | 'default', isYes: boolean): ToolbarItem => ({
      key,
      toolbar: 'bottom',
      location: 'after',
      locateInMenu: 'auto',
      options: {
        text,
        type,
        onClick: () => {
          this.answer(isYes);
        },
      },
    });
    // Done here because in a field initialiser the inputs would still hold their defaults, 'No'
    // and 'Yes', whatever the host has bound.
    this.ownItems.set([
      toItem('no', this.noBtnText(), 'outline', false),
      toItem('yes', this.yesBtnText(), 'default', true),
    ]);
  }

  protected answer(isYes: boolean): void {
    // Comes before the outputs, so that a handler reading `visible` finds the dialog closed. On
    // the second run, from `hidden`, the signal is already false and doesn't change.
    this.isShown.set(false);
    this.confirmed.emit(isYes);
    this.visibleChange.emit(false);
  }
}
