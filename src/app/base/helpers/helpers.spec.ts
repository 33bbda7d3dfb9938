import { DestroyRef } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { NEVER } from 'rxjs';
import { DurationPipe } from './duration-pipe';
import { isEmptyOrBlank } from './emptiness';
import { EnumTranslationService } from './enum-translation-service';
import { exclusive } from './exclusive';
import { FileSizePipe } from './file-size-pipe';
import { LeaveRef, takeUntilLeave } from './leave-ref';
import { SearchFilterPipe } from './search-filter-pipe';
import { firstInteger } from './string-helpers';

it.each([
  [0, 2, '0 Bytes'],
  [1, 2, '1 Bytes'],
  [1023, 2, '1023 Bytes'],
  [1024, 2, '1 KB'],
  [1536, 2, '1.5 KB'],
  [1024 ** 2, 2, '1 MB'],
  [1024 ** 5, 2, '1 PB'],
  [1_250_000, 0, '1.19 MB'],
  [1_250_000, 1, '1.2 MB'],
])('reads %d bytes with %d decimals as "%s"', (bytes, decimals, text) => {
  expect(new FileSizePipe().transform(bytes, decimals)).toBe(text);
});

it.each([
  ['en', 1, 'minute', '1 minute'],
  ['en', 15, 'second', '15 seconds'],
  ['vi', 5, 'minute', '5 phút'],
] as const)('names in %s %d %s(s) as "%s"', (language, count, unit, text) => {
  document.documentElement.lang = language;
  expect(new DurationPipe().transform(count, unit)).toBe(text);
});

it('searches items by all that is in them', () => {
  const items = [{ name: 'Anna' }, { name: 'Minh' }];
  const search = (term: string) => new SearchFilterPipe().transform(items, term);
  expect(search('mI')).toEqual([{ name: 'Minh' }]);
  expect(search('NAME')).toEqual(items);
  expect(search('')).toBe(items);
  expect(search('minh ')).toEqual([{ name: 'Minh' }]); // with the blank that a keyboard adds to a word it completes
  expect(new SearchFilterPipe().transform(undefined, 'a')).toBeNull();
});

it.each(['Đặng', 'đặng'.normalize('NFD'), 'dang'])('finds a name by "%s", however its accents are written', (term) => {
  const items = ['NFC', 'NFD'].map((form) => ({ name: 'Sổ tay của Đặng Thị Hoa.pdf'.normalize(form) }));
  expect(new SearchFilterPipe().transform(items, term)).toEqual(items);
});

it('tells empty from filled in', () => {
  expect([undefined, null, '', '   ', 0, false].map(isEmptyOrBlank)).not.toContain(false);
  expect(['0', 'a', 1, [], {}].map(isEmptyOrBlank)).not.toContain(true);
  expect(['Suite 12B, floor 3', 'none', '', null].map(firstInteger)).toEqual([12, null, null, null]);
});

it('ends streams when the page is left or destroyed', () => {
  const leaveRef = new LeaveRef();
  const destroyRef = TestBed.inject(DestroyRef);
  const ended: string[] = [];
  const follow = (name: string, ...refs: Parameters<typeof takeUntilLeave>) =>
    NEVER.pipe(takeUntilLeave(...refs)).subscribe({ complete: () => ended.push(name) });
  follow('left', leaveRef, destroyRef);
  follow('only destroyed', null, destroyRef);
  leaveRef.onLeave(() => ended.push('replaced'));
  leaveRef.onLeave(() => ended.push('callback'));

  leaveRef.leave();
  expect(ended).toEqual(['left', 'callback']);
  follow('destroyed', leaveRef, destroyRef);
  TestBed.resetTestingModule();
  expect(ended).toEqual(['left', 'callback', 'only destroyed', 'destroyed']);
});

it('makes lists of what a service knows, in its order', async () => {
  TestBed.configureTestingModule({ providers: [provideTranslateService({ lang: 'en' })] });
  TestBed.inject(TranslateService).setTranslation('en', { enum: { Size: { Big: 'Large' } } });
  const service = TestBed.inject(EnumTranslationService);
  const sizes = { Small: 'Small', Big: 'Big' };

  expect(await service.getEnumData(sizes, 'Size')).toEqual([
    { value: 'Small', text: 'enum.Size.Small', disabled: false },
    { value: 'Big', text: 'Large', disabled: false },
  ]);
  expect((await service.getValueOnly(sizes, 'enum.Size'))[1]).toEqual({
    value: 'Large',
    text: 'Large',
    disabled: false,
  });
});

it('skips a second tap, tells a failure, and works again after it', async () => {
  const told = vi.spyOn(window, 'reportError').mockReturnValue();
  const work = vi.fn<(who: string) => Promise<void>>().mockResolvedValue().mockRejectedValueOnce(new Error('No'));
  const open = exclusive(work);
  const taps = [open('first'), open('second')];
  expect(open.isRunning()).toBe(true);
  await Promise.all(taps);
  expect(open.isRunning()).toBe(false);
  expect(told.mock.calls).toMatchObject([[{ failure: { message: 'No' } }]]);
  await open('third');
  expect(work.mock.calls).toEqual([['first'], ['third']]);
  told.mockRestore();
});
