import english from '../../../../public/assets/i18n/en.json';
import vietnamese from '../../../../public/assets/i18n/vi.json';

/** Every key with the values that its text has room for. */
function outline(texts: object, area = ''): string[] {
  return Object.entries(texts).flatMap(([key, text]: [string, unknown]) => {
    if (typeof text === 'object' && text) return outline(text, `${area}${key}.`);
    const values = String(text).match(/\{\{.*?\}\}/g) ?? [];
    return `${area}${key} ${values.sort().join(' ')}`;
  });
}

it('says everything in both languages', () => {
  expect(outline(vietnamese).sort()).toEqual(outline(english).sort());
});
