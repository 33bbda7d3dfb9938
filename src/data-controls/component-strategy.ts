import {
  ApplicationRef,
  type ComponentRef,
  createComponent,
  EnvironmentInjector,
  type Injector,
  isSignal,
  type OutputRef,
  reflectComponentType,
  type Type,
} from '@angular/core';
import type { NgElementStrategy, NgElementStrategyEvent } from '@angular/elements';
import { Subject } from 'rxjs';

/** In milliseconds: an element that is back on the page by then was only moved, and keeps its component. */
const timeToMove = 10;

/**
 * Creates and destroys the component behind an element. An element that is put back on the page later gets a new
 * component with the same inputs and content; with Angular's own strategy it would stay empty.
 */
export class ComponentStrategy implements NgElementStrategy {
  readonly events = new Subject<NgElementStrategyEvent>();
  /** What the page has set, by property name. */
  private readonly inputs = new Map<string, unknown>();
  private readonly mirror;
  private component: ComponentRef<unknown> | null = null;
  private content: Node[][] | undefined;
  private leaving: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly type: Type<unknown>,
    private readonly injector: Injector,
  ) {
    this.mirror = reflectComponentType(type);
  }

  get instance(): unknown {
    return this.component?.instance;
  }

  connect(element: HTMLElement): void {
    clearTimeout(this.leaving);
    this.component ??= this.create(element);
  }

  disconnect(): void {
    this.leaving = setTimeout(() => {
      for (const name of this.inputs.keys()) this.inputs.set(name, this.readInput(name));
      this.component?.destroy();
      this.component = null;
    }, timeToMove);
  }

  getInputValue(name: string): unknown {
    return this.component ? (this.component.instance as Record<string, unknown>)[name] : this.inputs.get(name);
  }

  setInputValue(name: string, value: unknown): void {
    this.inputs.set(name, value);
    // Sets the present value first: Angular ignores a value equal to the last one it set, even if the component has
    // changed it since.
    this.component?.setInput(this.toPublicName(name), this.readInput(name));
    this.component?.setInput(this.toPublicName(name), value);
  }

  private readInput(name: string): unknown {
    const value = this.getInputValue(name);
    return isSignal(value) ? value() : value;
  }

  private create(element: HTMLElement): ComponentRef<unknown> {
    this.content ??= this.sortContent(element);
    const component = createComponent(this.type, {
      environmentInjector: this.injector.get(EnvironmentInjector),
      hostElement: element,
      projectableNodes: this.content,
    });
    for (const [name, value] of this.inputs) component.setInput(this.toPublicName(name), value);
    // Keeps the component's own form control, and with it what was typed, for the next component of this element.
    const ownControl = (component.instance as { control?: unknown }).control;
    if (!this.inputs.has('control') && ownControl) this.inputs.set('control', ownControl);
    for (const { propName, templateName } of this.mirror?.outputs ?? []) {
      const output = (component.instance as Record<string, OutputRef<unknown>>)[propName];
      output?.subscribe((value) => {
        this.events.next({ name: templateName, value });
      });
    }
    this.injector.get(ApplicationRef).attachView(component.hostView);
    component.changeDetectorRef.detectChanges();
    return component;
  }

  private toPublicName(name: string): string {
    return this.mirror?.inputs.find(({ propName }) => propName === name)?.templateName ?? name;
  }

  /** The element's child nodes, grouped by the `<ng-content>` of the template that each one fits. */
  private sortContent(element: HTMLElement): Node[][] {
    const selectors = this.mirror?.ngContentSelectors ?? [];
    const findPlace = (node: Node) =>
      selectors.find((selector) => selector !== '*' && node instanceof Element && node.matches(selector)) ?? '*';
    return selectors.map((selector) => [...element.childNodes].filter((node) => findPlace(node) === selector));
  }
}
