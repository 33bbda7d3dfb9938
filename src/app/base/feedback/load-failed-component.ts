/*
 * Shows a notice with a text, a reason and a button. It loads nothing itself: a tap closes the
 * toasts and emits `again`, and the parent has to start the loading.
 */
import { Component, inject, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { alertCircleOutline } from 'ionicons/icons';
import { Overlays } from './overlays';

/** Says that a part of a page couldn't be loaded, and offers another try. */
@Component({
  selector: 'kpt-load-failed',
  imports: [IonButton, IonIcon, TranslatePipe],
  template: `
    <div class="notice ion-color-danger" role="alert">
      <ion-icon [icon]="icons.alertCircleOutline" aria-hidden="true" />
      <div>
        <b>{{ text() }}</b>
        <p>{{ reason() || ('app.LOAD_FAILED_HINT' | translate) }}</p>
        <ion-button fill="clear" (click)="tryAgain()">{{ 'app.TRY_AGAIN' | translate }}</ion-button>
      </div>
    </div>
  `,
})
export class LoadFailedComponent {
  readonly text = input.required<string>();
  /**
   * If empty, the template shows the translated general hint instead.
   */
  readonly reason = input('');
  readonly again = output();

  private readonly overlays = inject(Overlays);
  /**
   * A template reaches only members of its class, so the imported icon is passed on here.
   */
  protected readonly icons = { alertCircleOutline };

  protected tryAgain(): void {
    // Not awaited, so the new try doesn't wait for the toasts to close.
    void this.overlays.closeToasts(); // removes the errors of the last try
    this.again.emit();
  }
}
