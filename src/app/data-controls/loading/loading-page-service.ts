import { Injectable } from '@angular/core';
import { Subject } from 'rxjs';

export interface LoadingPageState {
  readonly show: boolean;
  readonly message?: string;
  readonly type?: 'loader' | 'progress-bar';
  /** From 0 to 100. */
  readonly progressValue?: number;
}

/** Covers a page while it loads: `kpt-loading-page` shows what is said here. */
@Injectable({ providedIn: 'root' })
export class LoadingPageService {
  /** Holds nothing back: a view that comes later waits for the next call. */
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
