import { afterRenderEffect, Directive, ElementRef, inject, input } from '@angular/core';

export type Attributes = Readonly<Record<string, string | number | boolean | null | undefined>>;

/** Sets the attributes that a host gives as a record. On Ionic's fields they go to the native field inside. */
@Directive({ selector: '[kptAttributes]' })
export class AttributesDirective {
  readonly kptAttributes = input<Attributes | null>();

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const field =
      'getInputElement' in element ? (element as HTMLIonInputElement).getInputElement() : Promise.resolve(element);
    afterRenderEffect(() => {
      const attributes = Object.entries(this.kptAttributes() ?? {});
      void field.then((target) => {
        for (const [name, value] of attributes) {
          if (value === null || value === undefined) target.removeAttribute(name);
          else target.setAttribute(name, String(value));
        }
      });
    });
  }
}
