import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { LaterDirective } from './later-directive';

@Component({ template: 'here' })
class LatePart {}

it('shows a part whose code got lost with the line as soon as that is back', async () => {
  const load = vi.fn(() => Promise.resolve(LatePart));
  load.mockRejectedValueOnce(new TypeError('Failed to fetch dynamically imported module'));
  const onLine = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);

  @Component({ imports: [LaterDirective], template: '<ng-container [kptLater]="load" />' })
  class Page {
    protected readonly load = load;
  }
  const page = TestBed.createComponent(Page);
  await page.whenStable();
  expect((page.nativeElement as HTMLElement).textContent).toBe('');

  onLine.mockRestore();
  dispatchEvent(new Event('online'));
  await vi.waitFor(() => {
    expect((page.nativeElement as HTMLElement).textContent).toBe('here');
  });
});
