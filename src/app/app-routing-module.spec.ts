/*
 * Checks with fake timers that `PreloadLater` starts no load before three seconds have passed, and
 * that a failed load doesn't surface as an error.
 */
import { firstValueFrom, throwError } from 'rxjs';
import { PreloadLater } from './app-routing-module';

it('loads ahead only later, and lets a lost connection spoil no more than that', async () => {
  vi.useFakeTimers();
  const load = vi.fn(() => throwError(() => new Error('offline')));
  // The default stands for a stream that ends without a value, at which `firstValueFrom` would
  // otherwise reject.
  const loaded = firstValueFrom(new PreloadLater().preload({}, load), { defaultValue: 'nothing' });
  await vi.advanceTimersByTimeAsync(2999);
  expect(load).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(await loaded).toBe('nothing');
  vi.useRealTimers();
});
