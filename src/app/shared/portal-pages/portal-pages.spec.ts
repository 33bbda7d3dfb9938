import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { AsyncSubject, type Observable, of, Subject } from 'rxjs';
import { Overlays } from '../../base/feedback/overlays';
import { EmbeddedBrowserService, type PageMessage } from '../../base/native/embedded-browser-service';
import { InactivityWatch } from '../../core/session/inactivity-watch';
import { PortalPages } from './portal-pages';

interface Setting {
  readonly address: string | null;
  readonly answers: string[];
  /** Whether the patient is still signed in when the page closes. */
  readonly isSignedIn: boolean;
  /** Aborted when the caller no longer waits. */
  readonly signal: AbortSignal;
}

const seconds = (count: number) => vi.advanceTimersByTimeAsync(count * 1000);

function open({
  address = 'https://portal.test/form',
  answers = ['cancel'],
  isSignedIn = true,
  signal,
}: Partial<Setting> = {}) {
  const page = vi.fn(() => Promise.resolve(address));
  const openFailed = { header: 'Not open', subHeader: 'Again?' };
  const pages: {
    shown$: Observable<unknown>;
    messages$: Subject<PageMessage>;
    exit$: AsyncSubject<void>;
    close: () => void;
  }[] = [];
  const create = vi.fn(() => {
    const [messages$, exit$] = [new Subject<PageMessage>(), new AsyncSubject<void>()];
    const close = vi.fn(() => {
      exit$.next();
      exit$.complete();
    });
    pages.push({ shown$: of(true), messages$, exit$, close });
    return pages.at(-1);
  });
  const watch = { pause: vi.fn(), endPause: vi.fn(() => Promise.resolve(isSignedIn)) };
  const askAlert = vi.fn(() => Promise.resolve(answers.shift()));
  TestBed.configureTestingModule({
    providers: [
      { provide: EmbeddedBrowserService, useValue: { create } },
      { provide: InactivityWatch, useValue: watch },
      { provide: Overlays, useValue: { askAlert } },
      { provide: TranslateService, useValue: { instant: (key: string) => key } },
    ],
  });
  const reader = { next: vi.fn(), complete: vi.fn() };
  const reading = TestBed.inject(PortalPages)
    .open({ page, openFailed, ...(signal && { signal }) })
    .subscribe(reader);
  const tell = (action: string) => {
    pages.at(-1)?.messages$.next({ data: { action } });
  };
  return { pages, watch, askAlert, reader, reading, tell };
}

describe('PortalPages', () => {
  beforeEach(() => {
    vi.useFakeTimers();
  });
  afterEach(() => {
    vi.useRealTimers();
  });

  it('stays open as long as the patient needs; each word of the page shows that somebody is there', async () => {
    const { pages, watch, askAlert, reader, tell } = open();
    await seconds(29);
    tell('openSucceed');
    await seconds(3600);
    expect(watch.pause).toHaveBeenCalledTimes(2);
    expect(watch.endPause).not.toHaveBeenCalled();
    tell('close');
    expect(pages[0]?.close).toHaveBeenCalled();
    expect(watch.pause).toHaveBeenCalledTimes(3);
    await seconds(0);
    expect(watch.endPause).toHaveBeenCalledOnce();
    expect(reader.complete).toHaveBeenCalledOnce();
    expect(askAlert).not.toHaveBeenCalled();
  });

  it('gives way to a question when it keeps silent, and the next page goes on in its place', async () => {
    const { pages, reader, tell } = open({ answers: ['confirm', 'cancel'] });
    await seconds(30);
    expect(pages[0]?.close).toHaveBeenCalled();
    expect(pages).toHaveLength(2);
    tell('signed');
    expect(reader.next).toHaveBeenCalledExactlyOnceWith({ action: 'signed' });
    await seconds(30);
    expect(pages).toHaveLength(2);
    expect(reader.complete).toHaveBeenCalledOnce();
  });

  it('asks nobody who is signed out: a phone that has slept finds the page silent, and the session over', async () => {
    const { askAlert, reader } = open({ isSignedIn: false });
    await seconds(30);
    expect(askAlert).not.toHaveBeenCalled();
    expect(reader.complete).toHaveBeenCalledOnce();
  });

  it('asks nothing when the patient has closed it, and goes with whoever opened it', async () => {
    const first = open();
    await seconds(1);
    first.pages[0]?.close();
    await seconds(60);
    expect(first.askAlert).not.toHaveBeenCalled();

    TestBed.resetTestingModule();
    const second = open();
    await seconds(1);
    second.reading.unsubscribe();
    await seconds(60);
    expect(second.pages[0]?.close).toHaveBeenCalled();
    expect(second.watch.endPause).toHaveBeenCalledOnce();
    expect(second.askAlert).not.toHaveBeenCalled();
  });

  it('stays as it is when whoever opened it goes, and nothing is asked', async () => {
    const list = new AbortController();
    const { pages, askAlert, tell, watch } = open({ signal: list.signal });
    await seconds(10);
    list.abort();
    await seconds(60);
    expect(pages[0]?.close).not.toHaveBeenCalled();
    expect(askAlert).not.toHaveBeenCalled();
    tell('close');
    expect(watch.endPause).toHaveBeenCalledOnce();

    TestBed.resetTestingModule();
    const tooLate = open({ signal: list.signal });
    await seconds(1);
    expect(tooLate.pages).toEqual([]);
  });

  it('doesn’t open when the session is over', async () => {
    const { pages, reader } = open({ address: null });
    await seconds(1);
    expect(pages).toEqual([]);
    expect(reader.complete).toHaveBeenCalledOnce();
  });
});
