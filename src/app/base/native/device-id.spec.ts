/*
 * Asks for the id twice, with working storage and with none, and expects the same answer of hex
 * digits and dashes both times.
 */
import { deviceId } from './device-id';

describe('deviceId', () => {
  afterEach(() => {
    vi.unstubAllGlobals();
    localStorage.removeItem('device-id');
  });

  it.each([
    ['a browser', localStorage],
    ['a browser that keeps nothing', undefined],
  ])('stays the same in %s', async (_, storage) => {
    vi.stubGlobal('localStorage', storage);
    const first = await deviceId();
    expect(first).toMatch(/^[\da-f-]{36,}$/);
    expect(await deviceId()).toBe(first);
  });
});
