/*
 * Tests how the list of documents behaves when requests overlap or fail. Each request for a page
 * is kept open until the test answers it by its index, so the order of events is in the test's
 * hands. The checks compare the names on the page and the page numbers asked for.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { Subject } from 'rxjs';
import type { PortalDocumentDto } from '../../../api/portal/document';
import type { PagedResult } from '../../../api/portal/paged-result';
import { ResourcesService } from '../../../shared/documents/resources-service';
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
    providers: [provideTranslateService(), { provide: ResourcesService, useValue: { getPortalForms } }],
  });
  const fixture = TestBed.createComponent(ResourcesPage);
  // Called by hand, as no navigation does it here. It sends the request with index 0, for page 1.
  fixture.componentInstance.ionViewDidEnter();
  const answer = (at: number, totalPages = 3) => {
    // An index without a request does nothing.
    const { page, answer$ } = requests[at] ?? {};
    answer$?.next({ items: [{ rid: page ?? 0, name: `Page ${String(page)}` }], currentPage: page ?? 0, totalPages });
    answer$?.complete();
  };
  const look = async () => {
    await fixture.whenStable();
    const names = (fixture.nativeElement as HTMLElement).textContent.match(/Page \d/g) ?? [];
    return { names, asked: requests.map(({ page }) => page) };
  };
  return { page: fixture.componentInstance, requests, answer, look };
}

describe('ResourcesPage', () => {
  // The refresh drops the request for page 2 and asks for page 1 again, hence 1, 2, 1. The answer
  // to the dropped one changes nothing, and the page is still loading because the third request is
  // open.
  it('starts anew while a page is on its way, and drops that one', async () => {
    const { page, answer, look } = open();
    answer(0);
    page.loadData();
    page.refreshData();
    answer(1);
    expect(await look()).toEqual({ names: [], asked: [1, 2, 1] });
    expect(page.isLoading()).toBe(true);
    answer(2);
    page.loadData();
    answer(3);
    expect(await look()).toEqual({ names: ['Page 1', 'Page 2'], asked: [1, 2, 1, 2] });
  });

  it('keeps what it has when a page fails, and asks for that page again', async () => {
    const { page, requests, answer, look } = open();
    // The page passes the failure on to reportError, which would otherwise raise it outside the
    // test.
    vi.stubGlobal('reportError', vi.fn());
    answer(0);
    page.loadData();
    requests[1]?.answer$.error(new Error('offline'));
    vi.unstubAllGlobals();
    // The failure left the current page at 1, so this asks for page 2 once more.
    page.loadData();
    answer(2);
    expect(await look()).toEqual({ names: ['Page 1', 'Page 2'], asked: [1, 2, 2] });
  });
});
