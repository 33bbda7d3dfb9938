import { inject, Injectable, Injector, type Type } from '@angular/core';
import { createCustomElement } from '@angular/elements';
import { ComponentStrategy } from './component-strategy';

/** Turns components into elements that any page can place by their tag name. */
@Injectable({ providedIn: 'root' })
export class CustomElementRegistryService {
  private readonly injector = inject(Injector);

  registerComponents(components: Readonly<Record<string, Type<unknown>>>): void {
    for (const [name, component] of Object.entries(components)) this.registerComponent(name, component);
  }

  /** A name that is taken stays with whoever has it. */
  registerComponent(name: string, component: Type<unknown>): void {
    if (customElements.get(name)) return;
    const strategyFactory = { create: (injector: Injector) => new ComponentStrategy(component, injector) };
    const Element = createCustomElement(component, { injector: this.injector, strategyFactory });
    Object.defineProperty(Element.prototype, 'component', { get: getComponent });
    customElements.define(name, Element);
  }
}

/** For what a page asks of an element beside its properties: `element.component.updateValidation()`. */
function getComponent(this: { ngElementStrategy: ComponentStrategy }): unknown {
  return this.ngElementStrategy.instance;
}
