/** Scrolls a focused text area by its own code while the page below stays. Returns a function that ends this. */
export function captureWheel(area: HTMLElement): () => void {
  let [left, top] = [0, 0];
  let frame = 0;
  const scroll = () => {
    frame = 0;
    if (left !== 0 || top !== 0) area.scrollBy({ left, top, behavior: 'auto' });
    [left, top] = [0, 0];
  };
  const collect = (event: WheelEvent) => {
    if (document.activeElement !== area) return;
    event.preventDefault();
    left += event.deltaX;
    top += event.deltaY;
    frame ||= requestAnimationFrame(scroll);
  };
  area.addEventListener('wheel', collect, { passive: false });
  return () => {
    cancelAnimationFrame(frame);
    area.removeEventListener('wheel', collect);
  };
}
