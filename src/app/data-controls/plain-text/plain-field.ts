import { Directive, input } from '@angular/core';

/** A value to read, in the look of the editors. */
@Directive({ host: { class: 'kpt-plain' } })
export abstract class PlainField {
  readonly label = input('');
  readonly renderLabel = input(false);
  readonly controlClassName = input('');
}
