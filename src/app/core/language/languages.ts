/** One entry for each dictionary in assets/i18n. */
export const languages = [
  { code: 'en', name: 'English' },
  { code: 'vi', name: 'Tiếng Việt' },
] as const;

export const defaultLanguage = 'en';
