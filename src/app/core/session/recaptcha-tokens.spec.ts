/*
 * Follows one `RecaptchaTokens` through a failed load, a successful retry and a third request that
 * reuses the script. Nothing is downloaded: the mocked `append` only records the script element,
 * and the test fires its events by hand.
 */
import { TestBed } from '@angular/core/testing';
import { appEnvironment, EnvironmentToken } from '../config/environment';
import { RecaptchaTokens } from './recaptcha-tokens';

it('tries again after the script did not load, and loads it once', async () => {
  const environment = { ...appEnvironment, recaptcha: { siteKey: 'site' } };
  TestBed.configureTestingModule({ providers: [{ provide: EnvironmentToken, useValue: environment }] });
  const append = vi.spyOn(document.head, 'append').mockReturnValue();
  const tokens = TestBed.inject(RecaptchaTokens);
  const finishLoading = (event: string) =>
    (append.mock.lastCall?.[0] as HTMLScriptElement).dispatchEvent(new Event(event));

  // `execute` appends the script before its first `await`, so the element is already recorded when
  // `finishLoading` runs.
  const first = tokens.execute('Ask');
  finishLoading('error');
  await expect(first).rejects.toThrow('did not load');

  const execute = vi.fn((_siteKey: string, { action }: { action: string }) => Promise.resolve(`token to ${action}`));
  vi.stubGlobal('grecaptcha', {
    ready: (callback: () => void) => {
      callback();
    },
    execute,
  });
  const second = tokens.execute('Ask');
  finishLoading('load');
  await expect(second).resolves.toBe('token to Ask');
  await expect(tokens.execute('Leave')).resolves.toBe('token to Leave');
  // One script for the failed attempt and one for the retry; 'Leave' added none.
  expect(append).toHaveBeenCalledTimes(2);
  vi.unstubAllGlobals();
  append.mockRestore();
});
