import { TestBed } from '@angular/core/testing';
import { type AppEnvironment, EnvironmentToken } from '../config/environment';
import { WindowService } from './window-service';

it.each([
  ['/', '/notes/7'],
  ['https://a.test/app', 'https://a.test/app/notes/7'],
])('opens pages of an app that lies under %s', (basePath, address) => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  const useValue = { APP_BASE_PATH: basePath } as AppEnvironment;
  TestBed.configureTestingModule({ providers: [{ provide: EnvironmentToken, useValue }] });
  TestBed.inject(WindowService).open('notes/7');
  expect(open).toHaveBeenCalledWith(address, '_blank', 'noopener');
  open.mockRestore();
});
