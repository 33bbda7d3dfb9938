import { MissingTranslationHandler, type MissingTranslationHandlerParams } from '@ngx-translate/core';

/** Amounts, dates and times count as one number. */
const number = /\$?\d([\d.,:/]*\d)?/;

/** Translates texts that hold a number. The dictionary has them with "{{number}}" in its place. */
export class NumberedTexts extends MissingTranslationHandler {
  handle({ key, translateService }: MissingTranslationHandlerParams): string {
    const pattern = makeRoomForNumber(key);
    if (pattern === key) return key;
    const text = translateService.instant(pattern, { number: number.exec(key)?.[0] }) as string;
    return text === pattern ? key : text;
  }
}

export function makeRoomForNumber(text: string): string {
  return text.replace(number, '{{number}}');
}
