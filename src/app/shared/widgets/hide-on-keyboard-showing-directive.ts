/*
 * Hides its element while the on-screen keyboard is up and shows it again once the keyboard is
 * gone.
 */
import { DestroyRef, Directive, ElementRef, inject } from '@angular/core';
import type { KeyboardPlugin } from '@capacitor/keyboard';
import { nativePort } from '../../base/native/native-port';

@Directive({ selector: '[kptHideOnKeyboardShowing]' })
export class HideOnKeyboardShowingDirective {
  private readonly keyboard = nativePort<Pick<KeyboardPlugin, 'addListener'>>('Keyboard', {
    // This listener never fires, so the element just stays visible.
    addListener: () => Promise.resolve({ remove: () => Promise.resolve() }),
  });

  constructor() {
    const { style } = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // The inline value before any hiding; restoring it leaves other styles in charge if it was
    // empty.
    const { display } = style;
    const listeners = [
      this.keyboard.addListener('keyboardWillShow', () => (style.display = 'none')),
      this.keyboard.addListener('keyboardDidHide', () => (style.display = display)),
    ];
    inject(DestroyRef).onDestroy(() => {
      // Waits for the registration, so a listener is removed even if the element goes first.
      for (const listener of listeners) void listener.then((it) => it.remove());
    });
  }
}
