import { Component, DestroyRef, inject, input, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslateService } from '@ngx-translate/core';
import { TranslatePipe } from '@ngx-translate/core';
import { BehaviorSubject, EMPTY, Observable, switchMap } from 'rxjs';

export const LoadingType = { Default: 'default', ApiLoading: 'apiLoading' } as const;
export type LoadingType = (typeof LoadingType)[keyof typeof LoadingType];

/** "Please wait" inside a page: a cover with a spinner, or a message box that a stream shows and hides. */
@Component({
  selector: 'kpt-loading',
  imports: [IonSpinner, TranslatePipe],
  template: `
    @if (loadingType() === loadingTypes.Default) {
      <div class="cover" [class.veil]="isOverlay()">
        <ion-spinner name="crescent" [attr.aria-label]="'app.PLEASE_WAIT' | translate" />
      </div>
    }
  `,
  styles: '.veil { background: rgba(var(--ion-background-color-rgb), 0.4); }',
})
export class LoadingComponent implements OnInit {
  readonly loadingType = input<LoadingType>(LoadingType.Default);
  readonly isOverlay = input(false);
  readonly loading = input(new BehaviorSubject<[show: boolean, message: string]>([true, 'Downloading...']));

  protected readonly loadingTypes = LoadingType;
  private readonly destroyRef = inject(DestroyRef);
  private readonly translate = inject(TranslateService);

  ngOnInit(): void {
    if (this.loadingType() !== LoadingType.ApiLoading) return;
    this.loading()
      .pipe(
        switchMap(([show, message]) => (show ? messageBox(this.translate.instant(message) as string) : EMPTY)),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe();
  }
}

/**
 * Opens a message box that closes when the result is unsubscribed from. It has no button: if it stayed, it would lock
 * the app.
 */
function messageBox(message: string): Observable<never> {
  return new Observable(() => {
    let isWanted = true;
    const shown = import('@ionic/angular/alert-controller').then(async ({ AlertController }) => {
      const cssClass = 'my-custom-class text-center';
      const alert = await new AlertController().create({ message, cssClass, backdropDismiss: false });
      if (isWanted) await alert.present();
      else alert.remove();
      return alert;
    });
    return () => {
      isWanted = false;
      void shown.then((alert) => alert.dismiss());
    };
  });
}
