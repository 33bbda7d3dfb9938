/*
 * Runs the service against a pretended phone, which answers plugin calls, records them and lets a
 * test report events. Each test sets up the phone before it injects the service, because the
 * service takes its plugin when it is created. Calls and events carry the id `ours`, which tells
 * the app's window from others. Results pass through promises, hence the waiting before many
 * checks.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { Overlays } from '../feedback/overlays';
import { wait } from '../helpers/wait';
import { EmbeddedBrowserService } from './embedded-browser-service';
import { pretendPhone } from './pretended-phone.testing';

afterEach(() => {
  pretendPhone({ system: 'web' });
});

it('on a phone, listens to its own page until that one is gone', async () => {
  const phone = pretendPhone({ system: 'ios', answers: { 'CapgoInAppBrowser.openWebView': { id: 'ours' } } });
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  const page = TestBed.inject(EmbeddedBrowserService).create('https://portal.example.com');
  const [heard, left] = [vi.fn(), vi.fn()];
  page.messages$.subscribe(heard);
  page.exit$.subscribe(left);
  await vi.waitFor(() => {
    expect(phone.listeners).toHaveLength(2);
  });

  phone.report('CapgoInAppBrowser.messageFromWebview', { id: 'ours', action: 'openSucceed' });
  // Neither the popup's message nor its closing may reach the page's subscribers, because its id
  // isn't the one that `openWebView` gave.
  phone.report('CapgoInAppBrowser.messageFromWebview', { id: 'popup', action: 'close' });
  phone.report('CapgoInAppBrowser.closeEvent', { id: 'popup' });
  page.close();
  await vi.waitFor(() => {
    expect(phone.calls.at(-1)).toEqual({ name: 'CapgoInAppBrowser.close', options: { id: 'ours' } });
  });
  expect(heard.mock.calls).toEqual([[{ data: { action: 'openSucceed' } }]]);
  // Asking the phone to close isn't the end yet: the exit comes only with the closeEvent for this
  // window.
  expect(left).not.toHaveBeenCalled();

  phone.report('CapgoInAppBrowser.closeEvent', { id: 'ours' });
  await vi.waitFor(() => {
    expect(phone.listeners).toEqual([]);
  });
  expect(left).toHaveBeenCalledOnce();
});

it('comes back after a question of the app, or closes when the phone can’t show it again', async () => {
  const answers: Record<string, unknown> = { 'CapgoInAppBrowser.openWebView': { id: 'ours' } };
  const phone = pretendPhone({ system: 'ios', answers });
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  const browser = TestBed.inject(EmbeddedBrowserService);
  const page = browser.create('https://portal.example.com');
  // Takes a real second, because the service hides a window only after it has had time to open.
  await browser.phoneWindow()?.hide();
  await browser.phoneWindow()?.show();
  // Set after the first `show` has worked, so that only the second one fails.
  answers['CapgoInAppBrowser.show'] = () => {
    throw new Error('Failed to present webview');
  };
  await browser.phoneWindow()?.show();
  const asked = () => phone.calls.map(({ name }) => name.split('.')[1]);
  await vi.waitFor(() => {
    // The test asks for no `close` itself: it follows from the failed `show`, because the window
    // would otherwise stay open but hidden.
    expect(asked()).toEqual(['openWebView', 'hide', 'show', 'show', 'close']);
  });
  phone.report('CapgoInAppBrowser.closeEvent', { id: 'ours' });
  await vi.waitFor(() => {
    expect(browser.phoneWindow()).toBeNull();
  });
  page.close();
  // Gives a sixth call time to arrive, if there were one. After the closeEvent, `close` must ask
  // nothing more of the phone.
  await wait(0);
  expect(asked()).toHaveLength(5);
});

it('comes back only after the last of several questions', async () => {
  const phone = pretendPhone({ system: 'ios', answers: { 'CapgoInAppBrowser.openWebView': { id: 'ours' } } });
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  const browser = TestBed.inject(EmbeddedBrowserService);
  browser.create('https://portal.example.com');
  const asked = () => phone.calls.map(({ name }) => name.split('.')[1]);
  // Two questions are open, so the count is 2. The first `show` lowers it to 1 and leaves the
  // window hidden; the second reaches 0 and brings it back.
  await Promise.all([browser.phoneWindow()?.hide(), browser.phoneWindow()?.hide()]);
  await browser.phoneWindow()?.show();
  expect(asked()).toEqual(['openWebView', 'hide', 'hide']);
  await browser.phoneWindow()?.show();
  expect(asked().at(-1)).toBe('show');
});

it('closes with everything else that lies over the page', async () => {
  const phone = pretendPhone({ system: 'ios', answers: { 'CapgoInAppBrowser.openWebView': { id: 'ours' } } });
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  TestBed.inject(EmbeddedBrowserService).create('https://portal.example.com');
  TestBed.inject(Overlays).closeAllOverlays();
  await vi.waitFor(() => {
    expect(phone.calls.at(-1)).toEqual({ name: 'CapgoInAppBrowser.close', options: { id: 'ours' } });
  });
});

it('sends a form from a page of its own, whatever characters it holds', async () => {
  const phone = pretendPhone({ system: 'android', answers: { 'CapgoInAppBrowser.openWebView': { id: 'ours' } } });
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  const url = 'https://portal.example.com/log-on?a=1&b="2"';
  // Put into the page unescaped, the token would end its attribute and start a script. The `á`
  // takes two bytes in UTF-8, so it comes back garbled if the page is encoded or read in another
  // way.
  const fields = { token: '"><script>alert(1)</script>', returnUrl: 'https://portal.example.com/khám' };
  TestBed.inject(EmbeddedBrowserService).create({ url, fields });
  await vi.waitFor(() => {
    expect(phone.calls).toHaveLength(1);
  });
  const { url: address } = phone.calls[0]?.options as { url: string };
  const [, content = ''] = address.split('data:text/html;base64,');
  // `atob` gives one character for each byte, so the bytes are gathered first and then read as
  // UTF-8.
  const text = new TextDecoder().decode(Uint8Array.from(atob(content), (sign) => sign.charCodeAt(0)));
  const page = new DOMParser().parseFromString(text, 'text/html');
  const form = page.querySelector('form');
  expect([form?.method, form?.getAttribute('action')]).toEqual(['post', url]);
  expect(
    Object.fromEntries(Array.from(form?.querySelectorAll('input') ?? [], ({ name, value }) => [name, value])),
  ).toEqual(fields);
  // The one script is that which submits the form. A second would mean that the token had broken
  // out of its field.
  expect(page.querySelectorAll('script')).toHaveLength(1);
});
