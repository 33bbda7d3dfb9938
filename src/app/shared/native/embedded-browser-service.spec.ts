/*
 * Runs the service against a fake phone plugin and checks that a page hears only its own window.
 * `open` wires the two together, and the test then plays the phone by calling the listeners that
 * the service has registered.
 */
import { TestBed } from '@angular/core/testing';
import type { InAppBrowserPlugin } from '@capgo/capacitor-inappbrowser';
import { provideTranslateService } from '@ngx-translate/core';
import { EmbeddedBrowserService } from './embedded-browser-service';

type Listener = (event: Record<string, unknown>) => void;

function open(openWebView: () => Promise<{ id: string }>) {
  const listeners = new Map<string, Listener>();
  const plugin = {
    openWebView,
    // Keeps one listener per event name. Removing it deletes the entry, so an empty map proves
    // that the service has cleaned up.
    addListener: (name: string, listener: Listener) => {
      listeners.set(name, listener);
      return Promise.resolve({ remove: () => Promise.resolve(listeners.delete(name)) });
    },
    close: vi.fn(() => Promise.resolve()),
  };
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  const service = TestBed.inject(EmbeddedBrowserService);
  // Must come before `create`, which opens a frame instead when there is no plugin.
  Object.assign(service, { plugin: plugin as unknown as InAppBrowserPlugin });
  const page = service.create('https://portal.example.com');
  const [heard, left] = [vi.fn(), vi.fn()];
  page.messages$.subscribe(heard);
  page.exit$.subscribe(left);
  return { page, plugin, listeners, heard, left };
}

describe('EmbeddedBrowserService on the phone', () => {
  it('listens to its own page until that one is gone', async () => {
    const { page, plugin, listeners, heard, left } = open(() => Promise.resolve({ id: 'ours' }));
    // The service compares ids only after a promise has resolved, so an event takes effect a
    // little later than the call.
    const report = async (name: string, event: Record<string, unknown>) => {
      listeners.get(name)?.(event);
      await vi.waitFor(() => Promise.resolve());
    };
    await report('messageFromWebview', { id: 'ours', action: 'openSucceed' });
    await report('messageFromWebview', { id: 'popup', action: 'close' });
    await report('closeEvent', { id: 'popup' });
    // The `id` serves to sort out the popup's message and isn't passed on in `data`.
    expect(heard.mock.calls).toEqual([[{ data: { action: 'openSucceed' } }]]);
    expect(left).not.toHaveBeenCalled();

    page.close();
    await vi.waitFor(() => {
      expect(plugin.close).toHaveBeenCalledWith({ id: 'ours' });
    });
    // `close` only asks the plugin; the page counts as gone when the plugin reports it.
    await report('closeEvent', { id: 'ours' });
    expect(left).toHaveBeenCalledOnce();
    await vi.waitFor(() => {
      expect(listeners.size).toBe(0);
    });
  });
});
