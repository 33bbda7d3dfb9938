/*
 * Checks how `LoaderService` counts its callers and when its overlay comes and goes. Overlays are
 * replaced by entries in `shown`, which hold the messages now visible. The tests finish work
 * before, during and after the creation of an overlay.
 */
import { LoaderService } from './loader-service';

describe('LoaderService', () => {
  let shown: string[];
  let loader: LoaderService;

  /** Creates overlays asynchronously, as Ionic does. */
  beforeEach(() => {
    shown = [];
    // A new instance for each test, because the count and the module names stay in the instance.
    loader = new LoaderService();
    vi.spyOn(loader as unknown as { create(message: string): Promise<unknown> }, 'create').mockImplementation(
      async (message) => {
        // The delay lets a test call `dismiss` before the overlay exists.
        await Promise.resolve();
        const takeAway = () => (shown = shown.filter((one) => one !== message));
        return { style: {}, present: () => shown.push(message), dismiss: takeAway, remove: takeAway };
      },
    );
  });

  const present = (message: string) => new Promise((done) => loader.present(message).subscribe(done));

  it('shows one overlay, with the latest text, until the last of those who asked is done', async () => {
    await present('Loading...');
    await present('Saving...');
    expect(shown).toEqual(['Saving...']);
    await loader.dismiss();
    expect(shown).toEqual(['Saving...']);
    await loader.dismiss();
    // One call more than there were callers: the count stays at 0 instead of falling to -1, so the
    // next `present` brings it to 1 and shows its overlay.
    await loader.dismiss();
    expect(shown).toEqual([]);
    await present('Again');
    expect(shown).toEqual(['Again']);
  });

  it('takes away an overlay whose work was done before it was there', async () => {
    const presented = present('Short');
    // The count is back at 0 before the overlay is created, so `present` removes it instead of
    // showing it.
    await loader.dismiss();
    await presented;
    expect(shown).toEqual([]);
  });

  it('counts a module once, however its name is written', async () => {
    loader.doLoading('App').subscribe();
    expect(loader.isLoading('APP')).toBe(true);
    // Returns early without raising the count, so one `stopLoading` is enough.
    loader.doLoading('app').subscribe();
    await loader.stopLoading('App');
    await vi.waitFor(() => {
      expect(shown).toEqual([]);
    });
    expect(loader.isLoading()).toBe(false);
  });
});
