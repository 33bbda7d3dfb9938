import { DestroyRef, Directive, ElementRef, inject } from '@angular/core';
import type { KeyboardPlugin } from '@capacitor/keyboard';
import { nativePort } from '../native/native-port';

const keyboard = nativePort<Pick<KeyboardPlugin, 'addListener'>>('Keyboard', {
  addListener: () => Promise.resolve({ remove: () => Promise.resolve() }),
});

/** Gives the phone's keyboard the room of its element. */
@Directive({ selector: '[kptHideOnKeyboardShowing]' })
export class HideOnKeyboardShowingDirective {
  constructor() {
    const { style } = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const { display } = style;
    const listeners = [
      keyboard.addListener('keyboardWillShow', () => (style.display = 'none')),
      keyboard.addListener('keyboardDidHide', () => (style.display = display)),
    ];
    inject(DestroyRef).onDestroy(() => {
      for (const listener of listeners) void listener.then((it) => it.remove());
    });
  }
}
