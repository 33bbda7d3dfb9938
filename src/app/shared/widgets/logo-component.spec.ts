/*
 * Taps the logo with exact pauses on a fake clock and counts how often it asks for the settings.
 */
import { TestBed } from '@angular/core/testing';
import { LogoComponent } from './logo-component';

describe('LogoComponent', () => {
  // The longest pause that still counts as quick; one millisecond more is slow.
  const quick = 650;
  const slow = 651;

  it.each([
    ['five quick taps', [quick, quick, quick, quick], 1],
    ['five slow taps', [slow, slow, slow, slow], 0],
    ['a slow fifth tap and four quick ones', [quick, quick, quick, slow, quick, quick, quick, quick], 0],
    ['a slow fifth tap and five quick ones', [quick, quick, quick, slow, quick, quick, quick, quick, quick], 1],
    ['ten quick taps', Array<number>(9).fill(quick), 2],
  ])('asks for the settings after %s', (_, pauses, times) => {
    // The component measures pauses by the clock, so the clock has to be faked before the first
    // tap.
    vi.useFakeTimers();
    try {
      const logo = TestBed.createComponent(LogoComponent);
      const asked = vi.fn();
      logo.componentInstance.settingsSelected.subscribe(asked);
      const element = logo.nativeElement as HTMLElement;
      // The first tap has no pause before it, so four pauses make five taps.
      element.click();
      for (const pause of pauses) {
        vi.advanceTimersByTime(pause);
        element.click();
      }
      expect(asked).toHaveBeenCalledTimes(times);
    } finally {
      // Runs after a failed expectation too, so later tests get the real clock back.
      vi.useRealTimers();
    }
  });
});
