import {
  afterNextRender,
  Component,
  computed,
  DestroyRef,
  type ElementRef,
  inject,
  input,
  type OnInit,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { DomSanitizer } from '@angular/platform-browser';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { TranslateService } from '@ngx-translate/core';
import { type Observable, type Subject } from 'rxjs';
import { ModalHeaderComponent } from '../feedback/modal-header-component';
import { translated } from '../feedback/translated';
import { Overlays } from '../feedback/overlays';
import { exclusive } from '../helpers/exclusive';
import { askToClosePage } from './ask-to-close-page';
import type { PageMessage } from './embedded-browser-service';
import { createForm, type PostedForm } from './posted-form';

/** What the phone's in-app browser is, for those who use the app in a browser. */
@Component({
  selector: 'kpt-embedded-page',
  host: { class: 'ion-page', '(window:message)': 'receive($event)' },
  imports: [ModalHeaderComponent],
  template: `
    <kpt-modal-header (closed)="overlay.dismiss()" />
    <iframe #frame name="kpt-embedded-page" [attr.src]="fields() ? null : address()" [title]="title()"></iframe>
  `,
  styles: 'iframe { flex: 1; border: 0; background: #ffffff; }',
})
export class EmbeddedPageComponent implements OnInit {
  readonly url = input.required<string>();
  /** Read out: a key of the dictionary, or the name itself. */
  readonly name = input.required<string>();
  /** What the page is to be sent; without them it is only fetched. */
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
  protected readonly address = computed(() => {
    const { href, protocol } = new URL(this.url());
    // Any other could run as a part of the app.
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

  /** The question goes with the page, which may be done before the answer. */
  private readonly leave = exclusive(async () => {
    if (await askToClosePage(this.overlays, this.page.signal)) await this.overlay.dismiss();
  });

  /** From the app's own page: its content security policy lets no other send itself. */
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
    if (isFromPage && data && typeof data === 'object') this.messages$().next({ data: data as PageMessage['data'] });
  }
}
