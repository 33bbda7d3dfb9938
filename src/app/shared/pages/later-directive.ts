import {
  Directive,
  inject,
  input,
  type OnDestroy,
  type OnInit,
  output,
  type Type,
  ViewContainerRef,
} from '@angular/core';
import { isCodeInReach, whenCodeIsInReach } from '../../core/connection/code-in-reach';

/** Shows a component here once its code has come. Angular's `@defer` does the same, but its own code weighs on the first screen. */
@Directive({ selector: '[kptLater]' })
export class LaterDirective<T> implements OnInit, OnDestroy {
  readonly kptLater = input.required<() => Promise<Type<T> | undefined>>();
  readonly shown = output<T>();
  private readonly place = inject(ViewContainerRef);
  private isGone = false;

  ngOnInit(): void {
    void this.show();
  }

  ngOnDestroy(): void {
    this.isGone = true;
  }

  private async show(): Promise<void> {
    const component = await this.load();
    if (component && !this.isGone) this.shown.emit(this.place.createComponent(component).instance);
  }

  /** Code that got lost with the line comes when that is back. */
  private async load(): Promise<Type<T> | undefined> {
    await whenCodeIsInReach();
    if (this.isGone) return undefined;
    try {
      return await this.kptLater()();
    } catch (failure) {
      if (isCodeInReach()) throw failure;
      return this.load();
    }
  }
}
