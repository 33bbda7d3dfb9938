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

  /** Does nothing if the tag is taken. */
  registerComponent(name: string, component: Type<unknown>): void {
    if (customElements.get(name)) return;
    const strategyFactory = { create: (injector: Injector) => new ComponentStrategy(component, injector) };
    const Element = createCustomElement(component, { injector: this.injector, strategyFactory });
    Object.defineProperty(Element.prototype, 'component', { get: getComponent });
    customElements.define(name, Element);
  }
}

/** The component behind an element, on which host pages call methods: `element.component.updateValidation()`. */
function getComponent(this: { ngElementStrategy: ComponentStrategy }): unknown {
  return this.ngElementStrategy.instance;
}
