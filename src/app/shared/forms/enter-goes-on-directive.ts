import { Directive } from '@angular/core';

/** Makes Enter go to the next field, not send the form, where the phone's keyboard shows "next". */
@Directive({ host: { '(keydown.enter)': 'goOn($event)' } })
export class EnterGoesOnDirective {
  protected goOn(event: Event): void {
    const field = event.target as HTMLInputElement;
    if (field.enterKeyHint !== 'next') return;
    event.preventDefault();
    const fields = [...(event.currentTarget as HTMLElement).querySelectorAll('input')];
    fields[fields.indexOf(field) + 1]?.focus();
  }
}
