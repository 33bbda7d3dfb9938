import { Directive, input } from '@angular/core';

/** The base of values that can only be read, in the look of the editors. */
@Directive({ host: { class: 'kpt-plain' } })
export abstract class PlainField {
  readonly label = input('');
  readonly renderLabel = input(false);
  readonly controlClassName = input('');
}
