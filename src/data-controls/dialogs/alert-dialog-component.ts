/*
 * Puts an OK button below the host's content in a dialog that is always visible. The button and a
 * dismissal both just emit `ok`, so the host must remove the element in response.
 */
import { Component, input, output } from '@angular/core';
import { DialogComponent } from '../kit/dialog-component';

/** Shows a message until the host removes the element. */
@Component({
  selector: 'kpt-alert-dialog',
  imports: [DialogComponent],
  template: `
    <kpt-dialog
      [visible]="true"
      [heading]="title()"
      [width]="width()"
      [height]="height()"
      [maxHeight]="maxHeight()"
      [toolbarItems]="[{ options: { text: 'OK', type: 'default', onClick: answer } }]"
      (dismissed)="answer()"
    >
      <ng-content />
    </kpt-dialog>
  `,
})
export class AlertDialogComponent {
  readonly width = input<string | number>('auto');
  readonly height = input<string | number>('auto');
  readonly maxHeight = input<string | number>('80vh');
  readonly title = input('');
  readonly ok = output();

  /**
   * An arrow function, because the template hands it over as a bare `onClick`; a method would lose
   * its `this` there.
   */
  protected readonly answer = (): void => {
    this.ok.emit();
  };
}
