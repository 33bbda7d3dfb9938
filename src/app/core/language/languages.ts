/** One for each dictionary in assets/i18n. */
export const languages = [
  { code: 'en', name: 'English' },
  { code: 'vi', name: 'Tiếng Việt' },
] as const;

/** The phone's language if there is a dictionary for it. */
export const defaultLanguage = languages.find(({ code }) => navigator.language.split('-')[0] === code)?.code ?? 'en';
