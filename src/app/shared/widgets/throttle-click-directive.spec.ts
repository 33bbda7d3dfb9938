import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ThrottleClickDirective } from './throttle-click-directive';

const clicked = vi.fn();

@Component({
  imports: [ThrottleClickDirective],
  template: `<button kptThrottleClick (throttleClick)="clicked($event)">Rotate</button>`,
})
class HostComponent {
  protected readonly clicked = clicked;
}

it('lets one tap through in 300 ms, and none to the page around it', () => {
  vi.useFakeTimers();
  try {
    const host = TestBed.createComponent(HostComponent).nativeElement as HTMLElement;
    const outside = vi.fn();
    host.addEventListener('click', outside);
    const times = [0, 100, 300, 301].map((time, index, all) => {
      vi.advanceTimersByTime(time - (all[index - 1] ?? 0));
      host.querySelector('button')?.click();
      return clicked.mock.calls.length;
    });
    expect(times).toEqual([1, 1, 1, 2]);
    expect(outside).not.toHaveBeenCalled();
  } finally {
    vi.useRealTimers();
  }
});
