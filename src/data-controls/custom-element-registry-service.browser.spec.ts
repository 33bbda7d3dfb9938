/*
 * Registers a small component under real tags in a real browser, and then uses the elements as a
 * page would: by properties, attributes, events and moves within the document. Definitions of
 * custom elements outlast a test, so each test has a tag of its own.
 */
import { Component, input, model, output } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { CustomElementRegistryService } from './custom-element-registry-service';

/**
 * Has one member for each thing the tests need: an input, a model that the component changes
 * itself, a form control, an output, and a counter that shows whether the component is still the
 * same one.
 */
@Component({
  selector: 'kpt-greeting',
  template: `<button type="button" (click)="greet()">{{ sayHello() }} {{ times }}</button><ng-content />`,
})
class GreetingComponent {
  readonly sayHello = input<unknown>('Hello');
  readonly isLoud = model(false);
  readonly control = input({ value: '' });
  readonly greeted = output();
  protected times = 0;

  protected greet(): void {
    this.times++;
    this.isLoud.set(false);
    this.greeted.emit();
  }
}

type Greeting = HTMLElement & { sayHello: unknown; isLoud: boolean; control: object };
/**
 * Even `pause(0)` lets timers and rendering that are already due go first.
 */
const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/** Places an element under a tag of the test's own: a tag can't be defined again while the page is open. */
function place(tag: string, register = true): Greeting {
  if (register) TestBed.inject(CustomElementRegistryService).registerComponents({ [tag]: GreetingComponent });
  const greeting = document.createElement(tag) as Greeting;
  greeting.innerHTML = '<i>Maya</i>';
  document.body.append(greeting);
  return greeting;
}

describe('CustomElementRegistryService', () => {
  afterEach(() => {
    document.body.replaceChildren();
  });

  it('takes over what a page has set before the tag was known, and leaves a tag with whoever has it', () => {
    // At this point the element is a plain one, and `sayHello` an ordinary property on it. It must
    // be in the document already, since the browser upgrades only such elements when the tag is
    // defined.
    const greeting = place('tarnel-early', false);
    greeting.sayHello = 'Good morning';
    const registry = TestBed.inject(CustomElementRegistryService);
    registry.registerComponents({ 'tarnel-early': GreetingComponent });
    const known = customElements.get('tarnel-early');
    // The browser's own `define` would throw for a tag that is taken.
    registry.registerComponents({ 'tarnel-early': GreetingComponent });
    expect(customElements.get('tarnel-early')).toBe(known);
    expect(greeting.textContent).toBe('Good morning 0Maya');
  });

  it('hands attributes on as text, and none as null', () => {
    const greeting = place('tarnel-text');
    greeting.setAttribute('say-hello', 'false');
    // Nothing is converted: this is the word "false", which counts as true in a condition.
    expect(greeting.sayHello).toBe('false');
    greeting.removeAttribute('say-hello');
    expect(greeting.sayHello).toBeNull();
  });

  it('tells an output without a value as an event without detail', () => {
    const greeting = place('tarnel-event');
    const details: unknown[] = [];
    greeting.addEventListener('greeted', (event) => details.push((event as CustomEvent).detail));
    greeting.querySelector('button')?.click();
    // A CustomEvent that is made without a detail has null there, not undefined.
    expect(details).toEqual([null]);
  });

  it('takes a value again that the component has changed since', async () => {
    const greeting = place('tarnel-changing');
    greeting.isLoud = true;
    await pause(0);
    // The click sets the model to false from inside, while the last value that Angular was given
    // from outside is still true. Setting true again would be ignored if the present false were
    // not set first.
    greeting.querySelector('button')?.click();
    expect(greeting.isLoud).toBe(false);
    greeting.isLoud = true;
    expect(greeting.isLoud).toBe(true);
  });

  it('keeps its state while it is moved, and begins again when it was away for longer', async () => {
    const greeting = place('tarnel-moving');
    greeting.querySelector('button')?.click();
    const move = async (ms: number) => {
      greeting.remove();
      await pause(ms);
      document.body.append(greeting);
      await pause(0);
      return greeting.querySelector('button')?.textContent;
    };
    // Back before the 10 ms of ComponentStrategy have passed: the same component, with its count
    // of 1.
    expect(await move(0)).toBe('Hello 1');
    greeting.sayHello = 'Welcome';
    const { control } = greeting;
    // After 30 ms the old component is gone. The count starts at 0 again, but the greeting set by
    // the page is handed to the new one.
    expect(await move(30)).toBe('Welcome 0');
    expect(greeting.control).toBe(control); // still the control that was typed into
    expect(greeting.textContent).toBe('Welcome 0Maya');
  });
});
