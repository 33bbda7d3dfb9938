import {
  afterNextRender,
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  input,
  signal,
  viewChild,
  ViewEncapsulation,
} from '@angular/core';
import type { PDFPageProxy, RenderTask } from 'pdfjs-dist';
import { largestScale } from './largest-scale';
import { loadPdfLibrary } from './open-pdf';

const redrawDelayMs = 200;

/** The picture of a PDF's page, and over it the same text for screen readers and for copying. */
@Component({
  selector: 'kpt-pdf-page',
  template: '<div #picture aria-hidden="true"></div><div #text class="text"></div>',
  styleUrl: './pdf-page-component.css',
  encapsulation: ViewEncapsulation.None,
  host: { '[style.--ratio]': 'size().width / size().height', '[style.--total-scale-factor]': 'width() / size().width' },
})
export class PdfPageComponent {
  readonly page = input.required<PDFPageProxy>();

  protected readonly size = computed(() => this.page().getViewport({ scale: 1 }));
  protected readonly width = signal(0);
  private readonly isNear = signal(false);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly picture = viewChild.required<ElementRef<HTMLElement>>('picture');
  private readonly destroyRef = inject(DestroyRef);
  private readonly text = viewChild.required<ElementRef<HTMLElement>>('text');

  constructor() {
    this.watchPlace();
    // Draws the page again once zooming has stopped, and clears it far from the screen to save memory.
    effect((onCleanup) => {
      const picture = this.picture().nativeElement;
      const width = this.width();
      if (!this.isNear() || width === 0) {
        picture.replaceChildren();
        return;
      }
      let task: RenderTask | undefined;
      const wait = setTimeout(
        () => {
          task = this.draw(picture, width);
        },
        picture.hasChildNodes() ? redrawDelayMs : 0,
      );
      onCleanup(() => {
        clearTimeout(wait);
        task?.cancel();
      });
    });
    effect(() => {
      const text = this.text().nativeElement;
      if (this.isNear() && !text.hasChildNodes()) void this.write(text);
    });
  }

  private watchPlace(): void {
    afterNextRender(() => {
      const sizes = new ResizeObserver(() => {
        this.width.set(this.element.clientWidth);
      });
      const places = new IntersectionObserver(
        (entries) => {
          this.isNear.set(entries.at(-1)?.isIntersecting ?? false);
        },
        { root: this.element.parentElement, rootMargin: '100%' },
      );
      sizes.observe(this.element);
      places.observe(this.element);
      this.destroyRef.onDestroy(() => {
        sizes.disconnect();
        places.disconnect();
      });
    });
  }

  private draw(picture: HTMLElement, width: number): RenderTask {
    const size = this.size();
    const sharp = (width * devicePixelRatio) / size.width;
    const viewport = this.page().getViewport({ scale: Math.min(sharp, largestScale(size.width, size.height)) });
    const canvas = document.createElement('canvas');
    canvas.width = Math.floor(viewport.width);
    canvas.height = Math.floor(viewport.height);
    const task = this.page().render({ canvas, viewport });
    task.promise.then(
      () => {
        picture.replaceChildren(canvas);
      },
      (failure: unknown) => {
        if ((failure as Error).name !== 'RenderingCancelledException') throw failure;
      },
    );
    return task;
  }

  /**
   * Writes the text outside the page and then puts it in: inside, the browser would work out all styles again for each
   * line that the library measures.
   */
  private async write(container: HTMLElement): Promise<void> {
    const { TextLayer } = await loadPdfLibrary();
    if (this.destroyRef.destroyed) return;
    const textContentSource = this.page().streamTextContent();
    const layer = new TextLayer({ textContentSource, container, viewport: this.size() });
    container.remove();
    await layer
      .render()
      .catch((failure: unknown) => {
        if (!this.destroyRef.destroyed) throw failure;
      })
      .finally(() => {
        this.element.append(container);
      });
  }
}
