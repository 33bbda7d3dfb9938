import {
  Component,
  DestroyRef,
  type ElementRef,
  ErrorHandler,
  inject,
  input,
  type OnInit,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { TranslatePipe } from '@ngx-translate/core';
import type { PDFPageProxy } from 'pdfjs-dist';
import { type Observable, switchMap, tap } from 'rxjs';
import { FailedAction } from '../../base/errors/errors';
import { LoadingComponent } from '../../base/feedback/loading-component';
import { LeaveRef, takeUntilLeave } from '../../base/helpers/leave-ref';
import { openPdf } from './open-pdf';
import { PdfPageComponent } from './pdf-page-component';
import { PinchZoomDirective } from './pinch-zoom-directive';

/** Shows a PDF on the whole screen, and fetches it itself. */
@Component({
  selector: 'kpt-pdf-viewer',
  templateUrl: './pdf-viewer-component.html',
  styleUrl: './pdf-viewer-component.css',
  host: { class: 'ion-page' },
  imports: [IonButton, IonContent, IonIcon, LoadingComponent, PdfPageComponent, PinchZoomDirective, TranslatePipe],
  providers: [LeaveRef],
})
export class PdfViewerComponent implements OnInit {
  /** Gives a data URL. */
  readonly downloader$ = input.required<Observable<string>>();

  readonly isLoading = signal(false);
  readonly dataSource = signal<string | undefined>(undefined);
  protected readonly pages = signal<readonly PDFPageProxy[]>([]);
  private readonly reader = viewChild.required<ElementRef<HTMLElement>>('reader');
  private readonly overlay = inject(IonModalToken);
  private readonly errorHandler = inject(ErrorHandler);
  private readonly destroyRef = inject(DestroyRef);
  private readonly leaveRef = inject(LeaveRef);

  ngOnInit(): void {
    this.isLoading.set(true);
    this.downloader$()
      .pipe(
        takeUntilLeave(this.leaveRef),
        tap((source) => {
          this.dataSource.set(source);
        }),
        switchMap(openPdf),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe({
        next: (pages) => {
          this.pages.set(pages);
          this.isLoading.set(false);
        },
        error: (failure: unknown) => void this.fail(failure),
        complete: () => {
          this.isLoading.set(false);
        },
      });
  }

  /** Focuses the document, as the modal doesn't take the focus with `keyboardClose: false`. */
  ionViewDidEnter(): void {
    this.reader().nativeElement.focus();
  }

  ionViewWillLeave(): void {
    this.leaveRef.leave();
  }

  async dismiss(): Promise<void> {
    await this.overlay.dismiss();
  }

  private async fail(failure: unknown): Promise<void> {
    this.isLoading.set(false);
    await this.dismiss();
    this.errorHandler.handleError(new FailedAction(failure));
  }
}
