import { Component, effect, input, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonInfiniteScroll } from '@ionic/angular/ion-infinite-scroll';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadFailedComponent } from '../../base/feedback/load-failed-component';
import type { PageList } from './page-list';

/** Below a list that comes page by page: fetches the next page as one scrolls, and says when it didn't come. */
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
        <!-- On a screen that is longer than the list nothing scrolls. -->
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
      value(); // a page that is there at once never counts as loading
      if (!isLoading()) void this.scroll().complete(); // it asks for no more until then
    });
  }
}
