import {
  afterNextRender,
  Component,
  computed,
  DestroyRef,
  type ElementRef,
  inject,
  input,
  type OnInit,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { DomSanitizer } from '@angular/platform-browser';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { type Observable, type Subject } from 'rxjs';
import { ModalHeaderComponent } from '../feedback/modal-header-component';
import { Overlays } from '../feedback/overlays';
import { translated } from '../feedback/translated';
import { exclusive } from '../helpers/exclusive';
import { askToClosePage } from './ask-to-close-page';
import type { PageMessage } from './embedded-browser-service';
import { createForm, type PostedForm } from './posted-form';

/** Shows a web page in a frame, for browsers. */
@Component({
  selector: 'kpt-embedded-page',
  host: { class: 'ion-page', '(window:message)': 'receive($event)' },
  imports: [IonSpinner, ModalHeaderComponent, TranslatePipe],
  template: `
    <kpt-modal-header (closed)="overlay.dismiss()" />
    @if (isLoading()) {
      <ion-spinner class="late" name="crescent" [attr.aria-label]="'app.PLEASE_WAIT' | translate" />
    }
    <iframe
      #frame
      name="kpt-embedded-page"
      [attr.src]="fields() ? null : address()"
      [title]="title()"
      (load)="isLoading.set(frame.contentDocument?.URL === 'about:blank')"
    ></iframe>
  `,
  styles: `
    :host {
      --column-edge: var(--space-l); /* the page fills the screen, not one column */
      background: #ffffff;
    }
    ion-spinner {
      position: absolute;
      inset: 0;
      margin: auto;
    }
    /* Above the spinner. */
    iframe {
      position: relative;
      flex: 1;
      border: 0;
    }
  `,
})
export class EmbeddedPageComponent implements OnInit {
  readonly url = input.required<string>();
  /** The name for screen readers: a key of the dictionary, or a text. */
  readonly name = input.required<string>();
  /** Fields to post to the page. Without them it is only fetched. */
  readonly fields = input<PostedForm['fields']>();
  readonly messages$ = input.required<Subject<PageMessage>>();
  readonly closing$ = input.required<Observable<void>>();

  private readonly dictionary = inject(TranslateService);
  protected readonly title = computed(() => translated(this.dictionary, this.name()));
  protected readonly overlay = inject(IonModalToken);
  private readonly frame = viewChild.required<ElementRef<HTMLIFrameElement>>('frame');
  private readonly sanitizer = inject(DomSanitizer);
  private readonly destroyRef = inject(DestroyRef);
  private readonly overlays = inject(Overlays);
  private readonly page = new AbortController();
  /** True until the page has loaded: the empty one that the frame holds at first doesn't count. */
  protected readonly isLoading = signal(true);
  protected readonly address = computed(() => {
    const { href, protocol } = new URL(this.url());
    // Other protocols, such as `javascript:`, could run code as part of the app.
    if (!['https:', 'http:', 'data:'].includes(protocol)) throw new Error('Not the address of a web page');
    return this.sanitizer.bypassSecurityTrustResourceUrl(href);
  });

  constructor() {
    this.overlays.setWayOut(this.overlay, this.leave);
    this.destroyRef.onDestroy(() => {
      this.page.abort();
    });
    afterNextRender(() => {
      this.post();
    });
  }

  ngOnInit(): void {
    this.closing$()
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => void this.overlay.dismiss());
  }

  /** Asks whether the page may close. The question closes with the page. */
  private readonly leave = exclusive(async () => {
    if (await askToClosePage(this.overlays, this.page.signal)) await this.overlay.dismiss();
  });

  /** Posts the form from the app's page, because the content security policy allows no other. */
  private post(): void {
    const fields = this.fields();
    if (!fields) return;
    const form = document.body.appendChild(createForm(document, { url: this.url(), fields }));
    form.target = this.frame().nativeElement.name;
    form.submit();
    form.remove();
  }

  protected receive({ source, origin, data }: MessageEvent<unknown>): void {
    const isFromPage = source === this.frame().nativeElement.contentWindow && origin === new URL(this.url()).origin;
    if (!isFromPage || !data || typeof data !== 'object') return;
    this.isLoading.set(false); // it is there, though pictures may be missing
    this.messages$().next({ data: data as PageMessage['data'] });
  }
}
