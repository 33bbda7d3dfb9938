/*
 * Runs the page cover with the real service through its whole cycle: nothing, loader, progress
 * bar, nothing again. The steps share one fixture, so their order matters.
 */
import { TestBed } from '@angular/core/testing';
import { LoadingPageComponent } from './loading-page-component';
import { LoadingPageService } from './loading-page-service';

it('covers the page for as long as the service says', async () => {
  const service = TestBed.inject(LoadingPageService);
  // Lost on purpose: no component has subscribed yet, and the first expectation relies on that.
  service.showLoading('Too early');
  const fixture = TestBed.createComponent(LoadingPageComponent);
  const page = fixture.nativeElement as HTMLElement;
  // Waits for the pending render first, as a new state reaches the DOM only with it.
  const see = async () => {
    await fixture.whenStable();
    return page.textContent.trim();
  };
  expect(await see()).toBe('');
  service.showLoading();
  expect(await see()).toBe('Loading');
  expect(page.querySelector('.center-body.bg-loader ion-spinner')).not.toBeNull();
  service.showProgressBarLoading('Nearly there', 60);
  expect(await see()).toBe('Nearly there');
  // The 60 given to the service arrives at the Ionic bar as 60 / 100.
  expect(page.querySelector<HTMLIonProgressBarElement>('.bg-progress-bar .page-progress-bar')?.value).toBe(0.6);
  service.hideLoading();
  expect(await see()).toBe('');
});
