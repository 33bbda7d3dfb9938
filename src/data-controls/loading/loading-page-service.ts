import { Injectable } from '@angular/core';
import { Subject } from 'rxjs';

export interface LoadingPageState {
  readonly show: boolean;
  readonly message?: string;
  readonly type?: 'loader' | 'progress-bar';
  /** From 0 to 100. */
  readonly progressValue?: number;
}

/** Shows and hides `kpt-loading-page`. */
@Injectable({ providedIn: 'root' })
export class LoadingPageService {
  /** A plain subject: a `kpt-loading-page` placed later doesn't get the last state. */
  readonly loadingPage$ = new Subject<LoadingPageState>();

  showLoading(message = 'Loading'): void {
    this.loadingPage$.next({ message, show: true, type: 'loader' });
  }

  showProgressBarLoading(message = 'Loading', value = 0): void {
    this.loadingPage$.next({ message, show: true, progressValue: value, type: 'progress-bar' });
  }

  hideLoading(): void {
    this.loadingPage$.next({ show: false });
  }
}
