/*
 * Opens pages through the service in a real browser, where they appear in an iframe inside a
 * modal. `open` subscribes spies to the messages and the exit, and the tests then watch what
 * reaches them from the frame.
 */
import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular/provide';
import { provideTranslateService } from '@ngx-translate/core';
import { page } from 'vitest/browser';
import { EmbeddedBrowserService } from './embedded-browser-service';

/**
 * A data address has the origin `null`, as a word, and the frame's check of the origin compares
 * just that.
 */
const portal = `data:text/html,<script>parent.postMessage({ action: 'openSucceed' }, '*')</script>`;

describe('EmbeddedBrowserService in a browser', () => {
  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [provideIonicAngular({ animated: false, useSetInputAPI: true }), provideTranslateService()],
    });
  });

  function open(address: string) {
    const opened = TestBed.inject(EmbeddedBrowserService).create(address);
    const [heard, left] = [vi.fn(), vi.fn()];
    opened.messages$.subscribe(heard);
    opened.exit$.subscribe(left);
    return { opened, heard, left };
  }

  it('hears the page until it is closed', async () => {
    const { heard, left } = open(portal);
    await expect.poll(() => heard.mock.calls).toEqual([[{ data: { action: 'openSucceed' } }]]);
    expect(left).not.toHaveBeenCalled();
    await page.getByRole('button', { name: 'app.CLOSE' }).click();
    await expect.poll(() => left).toHaveBeenCalledOnce();
  });

  it('believes neither another window nor another site', async () => {
    const { opened, heard, left } = open('data:text/html,<p>Quiet</p>');
    // The modal loads its component on demand, so the frame appears some time after `create` has
    // returned.
    await expect.poll(() => document.querySelector('iframe')).not.toBeNull();
    const frame = document.querySelector('iframe')?.contentWindow ?? window;
    const say = (source: Window, origin: string) =>
      dispatchEvent(new MessageEvent('message', { source, origin, data: { action: 'close' } }));
    // Events sent this way arrive at once, so no waiting is needed. The first has the wrong
    // window, the second the right window but the wrong origin.
    say(window, 'null');
    say(frame, 'https://elsewhere.example.com');
    expect(heard).not.toHaveBeenCalled();
    say(frame, 'null');
    expect(heard).toHaveBeenCalledOnce();
    opened.close();
    await expect.poll(() => left).toHaveBeenCalledOnce();
  });
});
