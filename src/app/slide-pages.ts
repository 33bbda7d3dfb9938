import { type Animation, createAnimation, type NavOptions } from '@ionic/core/components';
import { isAtDesk } from './base/helpers/is-at-desk';

interface PageChange extends NavOptions {
  readonly enteringEl: HTMLElement;
  readonly leavingEl: HTMLElement;
}

/**
 * Slides a page in from the right over the one before, and out again when the patient goes back. Ionic's own animation
 * moves only what is inside a footer: the footer itself would stay over the other page until the end.
 */
export function slidePages(_outlet: unknown, { enteringEl, leavingEl, direction }: PageChange): Animation {
  const [from, to] = direction === 'back' ? ['-33%', '100%'] : ['100%', '-33%'];
  const leaving = createAnimation().addElement(leavingEl).fromTo('transform', 'translateX(0)', `translateX(${to})`);
  const slide = createAnimation()
    .addElement(enteringEl)
    .addAnimation(leaving)
    .duration(isAtDesk() ? 0 : 540) // beside the menu pages change at once: they would slide below it
    .easing('cubic-bezier(0.32, 0.72, 0, 1)')
    .fill('both')
    .beforeRemoveClass('ion-page-invisible')
    .fromTo('transform', `translateX(${from})`, 'translateX(0)');
  // Keeps the page that has left from coming back for a moment until it is removed. "reverse": a swipe was given up.
  return slide.afterAddWrite(() => {
    if (direction === 'back' && slide.getDirection() === 'normal') leavingEl.style.display = 'none';
  });
}
