import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { LaterDirective } from './later-directive';

@Component({ template: 'here' })
class LatePart {}

it('shows a part whose code got lost with the line as soon as that is back, and asks for none before', async () => {
  const onLine = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(true);
  const load = vi.fn(() => Promise.resolve(LatePart));
  load.mockImplementationOnce(() => {
    onLine.mockReturnValue(false);
    return Promise.reject(new TypeError('Failed to fetch dynamically imported module'));
  });

  @Component({ imports: [LaterDirective], template: '<ng-container [kptLater]="load" />' })
  class Page {
    protected readonly load = load;
  }
  const pages = [TestBed.createComponent(Page)];
  const texts = () => pages.map(({ nativeElement }) => (nativeElement as HTMLElement).textContent);
  await pages[0]?.whenStable();
  pages.push(TestBed.createComponent(Page));
  await pages[1]?.whenStable();
  expect([load.mock.calls.length, ...texts()]).toEqual([1, '', '']);

  onLine.mockRestore();
  dispatchEvent(new Event('online'));
  await vi.waitFor(() => {
    expect(texts()).toEqual(['here', 'here']);
  });
});
