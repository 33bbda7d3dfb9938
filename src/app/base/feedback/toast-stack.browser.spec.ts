import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { provideIonicAngular } from '@ionic/angular/provide';
import { TranslateService } from '@ngx-translate/core';
import { Subject } from 'rxjs';
import { Overlays } from './overlays';
import { ToastStack } from './toast-stack';

@Component({ template: '' })
class SomePage {}

const pageLoaded$ = new Subject<true>();

function open() {
  TestBed.configureTestingModule({
    providers: [
      provideIonicAngular({ innerHTMLTemplatesEnabled: true, animated: false }),
      provideRouter([
        { path: 'slow', component: SomePage, canActivate: [() => pageLoaded$] },
        { path: '**', component: SomePage },
      ]),
      { provide: TranslateService, useValue: { instant: (key: string) => key } },
    ],
  });
  return { stack: TestBed.inject(ToastStack), router: TestBed.inject(Router) };
}

const toasts = () => [...document.querySelectorAll('ion-toast')];
const boxes = () => toasts().map((toast) => toast.shadowRoot?.querySelector('.toast-wrapper')?.getBoundingClientRect());

afterEach(async () => {
  await Promise.all(toasts().map((toast) => toast.dismiss()));
});

it('shows what a service says as text, each message below the one before', async () => {
  const { stack } = open();
  const message = 'Dr. Lee is <b>away</b>. <img src="x"> Ask again.';
  await Promise.all([stack.show('error', message, {}), stack.show('success', 'Locked\nThis account is locked.', {})]);
  const [first, second] = toasts();
  expect(first?.header).toBe('Dr. Lee is <b>away</b>.');
  expect(first?.shadowRoot?.querySelector('.toast-message')?.textContent).toBe('<img src="x"> Ask again.');
  expect([second?.header, second?.message]).toEqual(['Locked', 'This account is locked.']);
  const [above, below] = boxes();
  expect(below?.top).toBeGreaterThanOrEqual(above?.bottom ?? Infinity);
});

const tap = () => document.body.dispatchEvent(new PointerEvent('pointerup', { bubbles: true }));

it('takes a message away when the person opens another page, but none that came with the change of page', async () => {
  const { stack, router } = open();
  await router.navigateByUrl('/form');
  const saved = router.navigateByUrl('/slow');
  await stack.show('success', 'Saved', {});
  tap();
  pageLoaded$.next(true);
  await saved;
  await router.navigateByUrl('/slow?again');
  expect(toasts()).toHaveLength(1);
  await stack.show('error', 'Signed out', {});
  await router.navigateByUrl('/home');
  await expect.poll(() => toasts().map(({ header }) => header)).toEqual(['Signed out']);
});

it('takes a message away when the person opens a modal, and lets one stay that came with it', async () => {
  const { stack } = open();
  const overlays = TestBed.inject(Overlays);
  const openModal = () =>
    new Promise<void>((whenShown) => {
      void overlays.openModal(() => Promise.resolve(SomePage), {}, { whenShown });
    });
  await stack.show('error', 'Not saved', {});
  await stack.show('success', 'Sent', {});
  await openModal();
  expect(toasts()).toHaveLength(2);
  tap();
  await openModal();
  await expect.poll(toasts).toEqual([]);
  overlays.closeAllOverlays();
});
