import { Component, effect, input, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonInfiniteScroll } from '@ionic/angular/ion-infinite-scroll';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadFailedComponent } from '../../base/feedback/load-failed-component';
import type { PageList } from './page-list';

/** Fetches the next page of the list above on scrolling, and says if that fails. */
@Component({
  selector: 'kpt-list-foot',
  imports: [IonButton, IonInfiniteScroll, IonSpinner, LoadFailedComponent, TranslatePipe],
  template: `
    @if (list().moreError()) {
      <kpt-load-failed [text]="'app.MORE_FAILED' | translate" (again)="list().loadMore()" />
    }
    <ion-infinite-scroll
      threshold="20%"
      [disabled]="!list().hasMore() || !!list().moreError()"
      (ionInfinite)="list().loadMore()"
    >
      @if (list().isLoading()) {
        <div class="blank"><ion-spinner name="bubbles" [attr.aria-label]="'app.PLEASE_WAIT' | translate" /></div>
      } @else {
        <!-- Where the list is shorter than the screen, nothing scrolls. -->
        <ion-button expand="block" fill="clear" (click)="list().loadMore()">
          {{ 'app.SEE_MORE' | translate }}
        </ion-button>
      }
    </ion-infinite-scroll>
  `,
})
export class ListFootComponent {
  readonly list = input.required<PageList<unknown>>();
  private readonly scroll = viewChild.required(IonInfiniteScroll);

  constructor() {
    effect(() => {
      const { isLoading, value } = this.list();
      value(); // runs this again for a page that comes at once, as `isLoading` doesn't change then
      if (!isLoading()) void this.scroll().complete(); // Ionic asks for no further page before this call
    });
  }
}
