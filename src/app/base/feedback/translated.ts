import type { TranslateService } from '@ngx-translate/core';

/**
 * Translates a key of the dictionary or an English text. Other texts stay as they are, such as those that a patient or
 * service wrote.
 */
export function translated(dictionary: TranslateService, text: string): string {
  const found: unknown = dictionary.instant(text);
  // a service's message "error" is also the name of a section in the dictionary
  return typeof found === 'string' ? found : text;
}
