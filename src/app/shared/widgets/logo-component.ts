/*
 * Draws a picture chosen by the logo's type, or a text for the type `Text`, and listens for a
 * hidden gesture on the whole element. Each click goes to `tap`, which compares its time with the
 * last one and emits `settingsSelected` when enough quick taps have followed each other.
 */
import { Component, computed, input, output } from '@angular/core';
import { LogoType } from './logo-type';

/**
 * Partial, because a type may have no picture: `Text` then shows `logoText`, and any other shows
 * nothing.
 */
const pictures: Partial<Record<LogoType, string>> = {
  [LogoType.NoText]: '/assets/images/logo-no-text.svg',
  [LogoType.ShapeAndText]: '/assets/images/logo.svg',
  [LogoType.Transparent]: '/assets/logos/transparent-logo.png',
  [LogoType.TransparentWithText]: '/assets/logos/transparent-with-text.png',
  [LogoType.TransparentWithTextLeft]: '/assets/logos/transparent-with-text.png',
  [LogoType.White]: '/assets/logos/white-logo.png',
};
const tapsForSettings = 5;
const quickTapMs = 650;

/** The logo, or the practice's name in its place. Five quick taps emit `settingsSelected`. */
@Component({
  selector: 'kpt-logo',
  host: { '(click)': 'tap()' },
  template: `
    @if (picture(); as source) {
      <img [src]="source" [attr.width]="width()" alt="logo" />
    } @else if (type() === types.Text) {
      <b>{{ logoText() }}</b>
    }
  `,
  styles: `
    /* Keeps the logo's place while it loads: it is a square, or has the name beside it. */
    img {
      display: block;
      aspect-ratio: auto 1;
    }
    img:is([src*='with-text'], [src*='white']) {
      aspect-ratio: auto 75 / 22;
    }
    b {
      display: -webkit-box;
      overflow: hidden;
      -webkit-box-orient: vertical;
      -webkit-line-clamp: 3;
      font-size: min(1em, 7vw); /* a long word would run into the buttons beside it, above all when text is large */
      line-height: 1.15;
      overflow-wrap: anywhere;
    }
  `,
})
export class LogoComponent {
  /** Pixels, or "auto". */
  readonly width = input<number | string>('auto');
  readonly type = input<LogoType>(LogoType.NoText);
  readonly logoText = input('NONAME');
  readonly settingsSelected = output();

  protected readonly types = LogoType;
  protected readonly picture = computed(() => pictures[this.type()]);
  private tappedCount = 0;
  private lastTapped: number | undefined;

  /** Counts quick taps. */
  protected tap(): void {
    const now = performance.now();
    // The first tap ever is compared with itself, so it counts as 1 and five quick taps reach 5. A
    // pause over 650 ms sets the count to 0, not 1: the slow tap itself doesn't count, and five
    // quick ones must follow it.
    this.tappedCount = now - (this.lastTapped ?? now) <= quickTapMs ? this.tappedCount + 1 : 0;
    this.lastTapped = now;
    if (this.tappedCount < tapsForSettings) return;
    // Starts the count anew, so ten quick taps emit twice and not at every tap from the fifth on.
    this.tappedCount = 0;
    this.settingsSelected.emit();
  }
}
