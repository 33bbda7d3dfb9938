/*
 * Checks how ResourcesPage loads its list page by page: starting again midway, searching beyond
 * the loaded pages, and retrying after a failure. A fake service records each request and leaves
 * it open until the test answers it, so the tests control the order of events.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { Subject } from 'rxjs';
import type { PortalDocumentDto } from '../../api/portal/document';
import type { PagedResult } from '../../api/portal/paged-result';
import { AppLogger } from '../../core/logging/app-logger';
import { ResourcesService } from '../../shared/documents/resources-service';
import { ResourcesPage } from './resources-page';

/** The page with its requests, which a test answers by the number of the page that they ask for. */
function open() {
  const requests: { page: number; answer$: Subject<PagedResult<PortalDocumentDto>> }[] = [];
  const getPortalForms = (page: number) => {
    const answer$ = new Subject<PagedResult<PortalDocumentDto>>();
    requests.push({ page, answer$ });
    return answer$;
  };
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: AppLogger, useValue: { error: vi.fn() } },
      { provide: ResourcesService, useValue: { getPortalForms } },
    ],
  });
  const fixture = TestBed.createComponent(ResourcesPage);
  const element = fixture.nativeElement as HTMLElement;
  // Ionic calls this hook in the app; here nobody else does.
  fixture.componentInstance.ionViewWillEnter();
  const settle = () => new Promise((resolve) => setTimeout(resolve, 50));
  // Takes the position of a request, not its page: answer(0) answers the first request, whatever
  // page it asked for. It waits until that request has been made.
  const answer = async (at: number, totalPages = 3) => {
    await expect.poll(() => requests.length).toBeGreaterThan(at);
    const { page = 0, answer$ } = requests[at] ?? {};
    // The name repeats the requested page, so look() can tell from the text which pages are shown.
    answer$?.next({ items: [{ rid: page, name: `Page ${String(page)}` }], currentPage: page, totalPages });
    await settle();
  };
  const tap = async (button: string) => {
    await expect.poll(() => element.querySelector(button)).toBeTruthy();
    element.querySelector<HTMLElement>(button)?.click();
    await settle();
  };
  const search = async (value: string) => {
    element.querySelector('ion-searchbar')?.dispatchEvent(new CustomEvent('ionInput', { detail: { value } }));
    await settle();
  };
  const text = () => element.textContent;
  // names is null, not an empty list, while no document is shown.
  const look = () => ({ names: element.textContent.match(/Page \d/g), asked: requests.map(({ page }) => page) });
  return { page: fixture.componentInstance, requests, answer, tap, search, settle, look, text };
}

const more = 'ion-infinite-scroll ion-button';
const tryAgain = 'kpt-load-failed ion-button';

describe('ResourcesPage', () => {
  it('starts again while a page is on its way, and drops that one', async () => {
    const { page, answer, tap, settle, look } = open();
    await answer(0);
    await tap(more);
    page.refreshData();
    // Position 1 is the request for page 2 from before the refresh. Its late answer must not show,
    // and the page still loads, because position 2 is open.
    await answer(1);
    await expect.poll(look).toEqual({ names: ['Page 1'], asked: [1, 2, 1] });
    expect(page.isLoading()).toBe(true);
    await answer(2);
    await tap(more);
    await answer(3);
    await expect.poll(look).toEqual({ names: ['Page 1', 'Page 2'], asked: [1, 2, 1, 2] });
    await settle();
  });

  it('finds a document on a page that nobody has scrolled to', async () => {
    const { answer, search, look, text } = open();
    await answer(0);
    await search('page 3');
    // Page 2 has no match, but page 3 is still to come, so it is too early to say that nothing was
    // found.
    await answer(1);
    expect(text()).not.toContain('app.NOTHING_FOUND');
    await answer(2);
    await expect.poll(look).toEqual({ names: ['Page 3'], asked: [1, 2, 3] });
    // All three pages are loaded by now, so a search without a match is final.
    await search('page 4');
    await expect.poll(text).toContain('app.NOTHING_FOUND');
  });

  it('keeps what it has when a page fails, and asks for that page again', async () => {
    const { requests, answer, tap, settle, look } = open();
    await settle();
    // Position 0 fails, so trying again asks for page 1 at position 1. Later position 2 fails for
    // page 2, and position 3 repeats it while page 1 stays on the screen.
    requests[0]?.answer$.error(new Error('offline'));
    await settle();
    await tap(tryAgain);
    await answer(1);
    await tap(more);
    requests[2]?.answer$.error(new Error('offline'));
    await settle();
    await tap(tryAgain);
    await answer(3);
    await expect.poll(look).toEqual({ names: ['Page 1', 'Page 2'], asked: [1, 1, 2, 2] });
  });
});
