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
import { defer, firstValueFrom, retry } from 'rxjs';
import { whenCodeIsInReach } from '../../base/helpers/code-in-reach';
import { squaredPause } from '../../base/helpers/growing-pause';

/** Shows a component once its code has loaded. Angular's own `@defer` would make the first load heavier. */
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

  /** Tries again 1, 4 and 9 seconds after a script failed to load, but not while offline. */
  private async show(): Promise<void> {
    const code$ = defer(() => this.load()).pipe(retry({ count: 3, delay: squaredPause }));
    const component = await firstValueFrom(code$);
    if (component && !this.isGone) this.shown.emit(this.place.createComponent(component).instance);
  }

  private async load(): Promise<Type<T> | undefined> {
    await whenCodeIsInReach();
    return this.isGone ? undefined : this.kptLater()();
  }
}
