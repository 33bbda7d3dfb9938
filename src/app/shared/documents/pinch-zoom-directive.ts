import { Directive, ElementRef, inject } from '@angular/core';

const smallest = 0.9;
const largest = 6;
const step = 1.25;

interface Point {
  readonly x: number;
  readonly y: number;
}

/** Zooms the content of a scrolling area by fingers, wheel or keys. The content takes its size from `--zoom`. */
@Directive({
  selector: '[kptPinchZoom]',
  host: {
    '[style.--zoom]': 'initialZoom',
    '(touchstart)': 'startPinch($event)',
    '(touchmove)': 'pinch($event)',
    '(wheel)': 'turnWheel($event)',
    '(dblclick)': 'toggle($event)',
    '(keydown)': 'pressKey($event)',
  },
})
export class PinchZoomDirective {
  protected readonly initialZoom = smallest;
  private readonly area = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private zoom = smallest;
  private fingers = { x: 0, y: 0, distance: 0 };

  protected startPinch({ touches }: TouchEvent): void {
    if (touches.length === 2) this.fingers = readFingers(touches);
  }

  protected pinch(event: TouchEvent): void {
    if (event.touches.length !== 2) return;
    event.preventDefault();
    const before = this.fingers;
    this.fingers = readFingers(event.touches);
    this.area.scrollBy(before.x - this.fingers.x, before.y - this.fingers.y);
    this.zoomTo((this.zoom * this.fingers.distance) / before.distance, this.fingers);
  }

  protected turnWheel(event: WheelEvent): void {
    if (!event.ctrlKey) return;
    event.preventDefault();
    this.zoomTo(this.zoom * Math.exp(-event.deltaY / 100), event);
  }

  protected toggle(event: MouseEvent): void {
    this.zoomTo(this.zoom > smallest ? smallest : 2, event);
  }

  protected pressKey({ key, ctrlKey, metaKey }: KeyboardEvent): void {
    const zoom = { '+': this.zoom * step, '=': this.zoom * step, '-': this.zoom / step, '0': smallest }[key];
    if (!zoom || ctrlKey || metaKey) return;
    const { left, top, width, height } = this.area.getBoundingClientRect();
    this.zoomTo(zoom, { x: left + width / 2, y: top + height / 2 });
  }

  private zoomTo(zoom: number, { x, y }: Point): void {
    this.zoom = Math.min(largest, Math.max(smallest, zoom));
    const content = [...this.area.children].find((child) => child.getBoundingClientRect().bottom > y) ?? this.area;
    const before = content.getBoundingClientRect();
    this.area.style.setProperty('--zoom', String(this.zoom));
    const after = content.getBoundingClientRect();
    const growth = after.width / before.width;
    this.area.scrollBy(after.left + (x - before.left) * growth - x, after.top + (y - before.top) * growth - y);
  }
}

function readFingers(touches: TouchList) {
  const [first, second] = [...touches] as [Touch, Touch];
  return {
    x: (first.clientX + second.clientX) / 2,
    y: (first.clientY + second.clientY) / 2,
    distance: Math.hypot(first.clientX - second.clientX, first.clientY - second.clientY),
  };
}
