import type { TranslateService } from '@ngx-translate/core';

/**
 * A key of the dictionary or an English text in the person's language. All else stays as it is: a text that has values
 * in it and was translated with them, or what a person or a service wrote.
 */
export function translated(dictionary: TranslateService, text: string): string {
  const found: unknown = dictionary.instant(text);
  return typeof found === 'string' ? found : text; // a service's "error" is also the name of a section
}
