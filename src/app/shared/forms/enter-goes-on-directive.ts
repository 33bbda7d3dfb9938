import { ChangeDetectorRef, Directive, inject } from '@angular/core';

/**
 * Makes Enter go to the next field, not send the form, where the phone's keyboard shows "next". Elsewhere it sends the
 * form as soon as that is valid, though a busy phone may not have drawn this yet.
 */
@Directive({ selector: 'form[kptEnterGoesOn]', host: { '(keydown.enter)': 'goOn($event)' } })
export class EnterGoesOnDirective {
  private readonly page = inject(ChangeDetectorRef);

  protected goOn(event: Event): void {
    this.page.detectChanges(); // a submit button that is still disabled would swallow the key
    const field = event.target as HTMLInputElement;
    if (field.enterKeyHint !== 'next') return;
    event.preventDefault();
    const fields = [...(event.currentTarget as HTMLElement).querySelectorAll('input')];
    fields[fields.indexOf(field) + 1]?.focus();
  }
}
