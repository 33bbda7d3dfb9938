import { TestBed } from '@angular/core/testing';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { translated } from './translated';

it.each([
  ['a key', 'error.BUSY', 'Đang bận'],
  ['an English text', 'Locked', 'Đã khóa'],
  ['a translated text', 'Đã khóa', 'Đã khóa'],
  ['a name', 'Dr. {{Lee}}', 'Dr. {{Lee}}'],
  ['a word that is also a section', 'error', 'error'],
  ['a word that every object knows', 'constructor', 'constructor'],
  ['nothing', '', ''],
])('shows %s in words', (_, text, expected) => {
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  const dictionary = TestBed.inject(TranslateService);
  dictionary.setTranslation('vi', { error: { BUSY: 'Đang bận' }, Locked: 'Đã khóa' });
  dictionary.use('vi');
  expect(translated(dictionary, text)).toBe(expected);
});
