import { Component, type Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular/provide';
import { initialize } from '@ionic/core/components';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { wait } from '../helpers/wait';
import { Overlays } from './overlays';

@Component({ template: 'Hello' })
class GreetingComponent {}

it('translates all that an alert says, and takes none of it for markup', async () => {
  initialize({ innerHTMLTemplatesEnabled: true, animated: false });
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  const dictionary = TestBed.inject(TranslateService);
  dictionary.setTranslation('vi', { app: { SURE: 'Chắc chứ?', NO: 'Không' }, OK: 'Được', Question: 'Câu hỏi' });
  dictionary.use('vi');
  const answer = TestBed.inject(Overlays).askAlert({
    header: 'app.SURE',
    message: 'Thẻ <b>Lee</b>',
    htmlAttributes: { 'aria-label': 'Question' },
    buttons: [{ text: 'app.NO', role: 'no' }, 'OK'],
  });
  const buttons = () => [...document.querySelectorAll<HTMLButtonElement>('ion-alert button')];
  await expect.poll(() => buttons().map(({ textContent }) => textContent)).toEqual(['Không', 'Được']);
  expect(document.querySelector('ion-alert h2')?.textContent).toBe('Chắc chứ?');
  expect(document.querySelector('.alert-message')?.textContent).toBe('Thẻ <b>Lee</b>');
  expect(document.querySelector('[role=alertdialog]')?.getAttribute('aria-label')).toBe('Câu hỏi');
  buttons()[0]?.click();
  expect(await answer).toBe('no');
});

it.each([
  ['before its component has come', true],
  ['when it is open', false],
])('takes a modal back %s', async (_, isEarly) => {
  TestBed.configureTestingModule({ providers: [provideIonicAngular({ animated: false }), provideTranslateService()] });
  const controller = new AbortController();
  let bring: ((component: Type<unknown>) => void) | undefined;
  const load = () => new Promise<Type<unknown>>((resolve) => (bring = resolve));
  const answer = TestBed.inject(Overlays).openModal(load, {}, { signal: controller.signal });
  if (isEarly) controller.abort();
  await expect.poll(() => bring).toBeDefined();
  bring?.(GreetingComponent);
  if (!isEarly) {
    await expect.poll(() => document.querySelector('ion-modal')?.textContent).toBe('Hello');
    controller.abort();
  }
  expect(await answer).toBeUndefined();
  await expect.poll(() => document.querySelector('ion-modal')).toBeNull();
});

it('forgets a modal once it is closed, and still takes back the next one', async () => {
  TestBed.configureTestingModule({ providers: [provideIonicAngular({ animated: false }), provideTranslateService()] });
  const controller = new AbortController();
  const open = async () => {
    const answer = TestBed.inject(Overlays).openModal(
      () => Promise.resolve(GreetingComponent),
      {},
      { signal: controller.signal },
    );
    await expect.poll(() => document.querySelector('ion-modal')?.textContent).toBe('Hello');
    const modal = document.querySelector('ion-modal');
    if (!modal) throw new Error('No modal');
    return { answer, modal, dismiss: vi.spyOn(modal, 'dismiss') };
  };
  const first = await open();
  await first.modal.dismiss();
  await expect.poll(() => document.querySelector('ion-modal')).toBeNull();
  const second = await open();
  controller.abort();
  await second.answer;
  expect([first.dismiss, second.dismiss].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
});

it('hides what lies below a modal from screen readers, but not a notice that stays on top', async () => {
  TestBed.configureTestingModule({ providers: [provideIonicAngular({ animated: false }), provideTranslateService()] });
  const overlays = TestBed.inject(Overlays);
  const hidden = () => [...document.querySelectorAll('ion-modal')].map((modal) => modal.ariaHidden);
  for (const [cssClass, expected] of [
    ['below', [null]],
    ['z-1000', ['true', null]],
    ['later', ['true', null, null]],
  ] as const) {
    await new Promise<void>((whenShown) => {
      void overlays.openModal(() => Promise.resolve(GreetingComponent), {}, { cssClass, whenShown });
    });
    expect(hidden()).toEqual(expected);
  }
  overlays.closeAllOverlays();
  await expect.poll(hidden).toEqual([]);
});

it.each([
  ['drops what one person asked for', {}, 0],
  ['keeps a notice that refuses to close', { canDismiss: () => Promise.resolve(false) }, 1],
])('when a session ends before the code has come, %s', async (_, options, expected) => {
  TestBed.configureTestingModule({ providers: [provideIonicAngular({ animated: false }), provideTranslateService()] });
  const overlays = TestBed.inject(Overlays);
  const whenShown = vi.fn();
  const load = () => {
    setTimeout(() => {
      overlays.endSession();
    });
    return wait(10).then(() => GreetingComponent);
  };
  const answer = overlays.openModal(load, {}, { ...options, whenShown });
  if (expected === 0) expect(await answer).toBeUndefined();
  await expect.poll(() => whenShown.mock.calls.length).toBe(expected);
  expect(document.querySelectorAll('ion-modal')).toHaveLength(expected);
  document.querySelector('ion-modal')?.remove();
});
