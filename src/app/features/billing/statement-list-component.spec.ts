/*
 * Checks that downloading all statements gives up on a file that hasn't arrived after ten seconds.
 * The test renders the list with one statement, clicks its button, answers the POST with a file
 * name and leaves the request for that file open.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { Overlays } from '../../base/feedback/overlays';
import { fillStorage } from '../../core/storage/fill-storage.testing';
import { StatementListComponent } from './statement-list-component';

afterEach(() => {
  vi.useRealTimers();
});

it('lets nobody wait for statements that hang on their way', async () => {
  // Comes before the click, so that the time limit is set on the fake clock.
  vi.useFakeTimers();
  fillStorage({ sub: 'p', ClientCustomClaim: 7 });
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      provideTranslateService(),
      { provide: Overlays, useValue: { askAlert: () => Promise.resolve('cancel') } },
    ],
  });
  const fixture = TestBed.createComponent(StatementListComponent);
  fixture.componentRef.setInput('data', [{ rid: 1, name: 'May', date: '' }]);
  fixture.detectChanges();
  (fixture.nativeElement as HTMLElement).querySelector('ion-button')?.click();
  const portal = TestBed.inject(HttpTestingController);
  portal.expectOne(({ method }) => method === 'POST').flush({ fileName: 'all.pdf' });
  const file = portal.expectOne(({ url }) => url.endsWith('/statement-bundles/all.pdf'));
  // One millisecond short of the limit: the request is still open at 9999 and cancelled at 10000.
  await vi.advanceTimersByTimeAsync(9999);
  expect(file.cancelled).toBe(false);
  await vi.advanceTimersByTimeAsync(1);
  expect(file.cancelled).toBe(true);
});
