import {
  ChangeDetectorRef,
  Component,
  computed,
  ElementRef,
  inject,
  linkedSignal,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { IonAccordion } from '@ionic/angular/ion-accordion';
import { IonAccordionGroup } from '@ionic/angular/ion-accordion-group';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSkeletonText } from '@ionic/angular/ion-skeleton-text';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { keyOutline } from 'ionicons/icons';
import { catchError, combineLatest, debounceTime, delay, filter, lastValueFrom, of, take } from 'rxjs';
import { LoadFailedComponent } from '../../base/feedback/load-failed-component';
import { LoadingComponent } from '../../base/feedback/loading-component';
import { Overlays } from '../../base/feedback/overlays';
import { tellFailure } from '../../base/feedback/tell-failure';
import { ToastService } from '../../base/feedback/toast-service';
import { isEmptyObject } from '../../base/helpers/emptiness';
import { exclusive } from '../../base/helpers/exclusive';
import { LeaveRef } from '../../base/helpers/leave-ref';
import { onBackKey } from '../../base/native/back-key';
import type { PageWithInput } from '../../core/guards/can-deactivate-page-guard';
import { appRoutePaths } from '../../core/routes/app-route-paths';
import { PracticeConfigService } from '../../core/session/practice-config-service';
import { UserContextService } from '../../core/session/user-context-service';
import { StorageHelper } from '../../core/storage/storage-helper';
import { Persona } from '../../core/token/persona';
import { drawnInSteps } from '../../shared/pages/drawn-in-steps';
import { pageData, type PageData } from '../../shared/pages/page-data';
import { RefreshablePage } from '../../shared/pages/refreshable-page';
import { askToDiscard } from '../../shared/widgets/ask-to-discard';
import { BottomNavComponent } from '../../shared/widgets/bottom-nav-component';
import { TellsAtOnce } from '../../shared/widgets/field-component';
import { FeedbackAreaEnum, FeedbackTypeEnum } from '../feedback/feedback-constants';
import { FeedbackService } from '../feedback/feedback-service';
import { myAccountIcons, MyAccountSectionIdEnum, myAccountSections } from './my-account-sections';
import { MyAccountService } from './my-account-service';
import { MyAccountContactInformationComponent } from './sections/my-account-contact-information-component';
import { MyAccountEmailAddressesComponent } from './sections/my-account-email-addresses-component';
import { MyAccountInsuranceComponent } from './sections/my-account-insurance-component';
import { MyAccountPersonalDetailsComponent } from './sections/my-account-personal-details-component';

/** How long after the last change the page checks what can be saved. */
const pauseMs = 200;
/** How long a section takes to unfold. Its fields can't get the focus before. */
const unfoldingMs = 400;

/** The patient's own record, one section at a time. */
@Component({
  selector: 'kpt-my-account',
  templateUrl: './my-account-page.html',
  providers: [LeaveRef, { provide: TellsAtOnce, useValue: true }],
  imports: [
    BottomNavComponent,
    IonAccordion,
    IonAccordionGroup,
    IonButton,
    IonCard,
    IonContent,
    IonIcon,
    IonItem,
    IonLabel,
    IonSkeletonText,
    LoadFailedComponent,
    LoadingComponent,
    MyAccountContactInformationComponent,
    MyAccountEmailAddressesComponent,
    MyAccountInsuranceComponent,
    MyAccountPersonalDetailsComponent,
    TranslatePipe,
  ],
})
export class MyAccountPage extends RefreshablePage implements PageWithInput {
  private readonly account = inject(MyAccountService);
  private readonly feedback = inject(FeedbackService);
  private readonly overlays = inject(Overlays);
  private readonly toasts = inject(ToastService);
  private readonly navigation = inject(NavController);
  private readonly page = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly view = inject(ChangeDetectorRef);
  private readonly scrollContent = viewChild.required(IonContent);
  private readonly emailSection = viewChild(MyAccountEmailAddressesComponent);

  protected readonly persona = inject(StorageHelper).read(StorageHelper.personaKey) ?? Persona.Patient;
  protected readonly translationPersona = this.persona === Persona.GuardianLimited ? Persona.Guardian : this.persona;
  protected readonly isGuarantor = this.persona === Persona.Guarantor;
  private readonly hasLimitedAccess = inject(UserContextService).isLimited;
  private readonly practice = toSignal(inject(PracticeConfigService).practiceConfigCache$());
  protected readonly showPronounsAndGenderIdentity = computed(
    () => !!this.practice()?.includePronounsAndGenderIdentity,
  );
  protected readonly sections = myAccountSections.filter(
    ({ allowForLimitedAccess }) => allowForLimitedAccess ?? !this.hasLimitedAccess,
  );

  protected readonly data: PageData<true> = pageData(this.isOnScreen, () =>
    this.account.deleteChanges().pipe(
      catchError((failure: unknown) => {
        if (!this.initialized()) throw failure;
        tellFailure(failure);
        return of(true as const); // the last record stays, and another try by itself would discard what is typed in it
      }),
    ),
  );
  protected readonly initialized = computed(() => !!this.data.value());
  /** The number of sections drawn so far: drawing all at once would freeze a slow phone. */
  protected readonly madeSections = drawnInSteps(() => (this.initialized() ? this.sections.length : 0), {
    first: 0,
    step: 1,
  });
  private readonly saveResult$ = this.account.saveResultChanges().pipe(take(1), takeUntilDestroyed());
  protected readonly save = exclusive(() => (this.saving = this.saveChanges()));
  /** Resolves when all is saved, or a section couldn't be. */
  saving = Promise.resolve();
  readonly isLoading = computed(() => this.data.isLoading() || this.save.isRunning());
  readonly isNavigating = signal(false);
  private leaving: Promise<boolean> | undefined;

  /** The id of the open section; empty when all are closed. */
  protected readonly activeSectionName = signal('');
  /** Whether any section has changes, open or closed. */
  protected readonly hasChanges = signal(false);
  /** Off when another section opens, until its form is checked. The same holds for `isNotReady`. */
  protected readonly enableSaveButton = linkedSignal({ source: this.activeSectionName, computation: () => false });
  /** Whether the open section has changes that can't be saved: something is missing or wrong. */
  protected readonly isNotReady = linkedSignal({ source: this.activeSectionName, computation: () => false });
  protected readonly saveButton = computed(() => ({
    text: 'app.SAVE',
    enabled: this.enableSaveButton() && !this.isLoading(),
  }));
  protected readonly icons = { keyOutline };
  protected readonly sectionIcons = myAccountIcons;

  constructor() {
    super();
    onBackKey('myAccount', (next) => {
      const isShown = this.page.checkVisibility(); // false while a photo page lies over this one
      if (isShown && (this.activeSectionName() || this.isDirty())) void this.cancel();
      else next();
    });
    combineLatest([
      this.account.getMyAccountFormStatus(),
      toObservable(this.activeSectionName),
      toObservable(this.isLoading),
    ])
      .pipe(debounceTime(pauseMs), takeUntilDestroyed())
      .subscribe(([status, activeId]) => {
        this.hasChanges.set(this.isDirty());
        const part = myAccountSections.find(({ id }) => id === activeId)?.part;
        // An unchanged section needn't be valid: the patient can still save the others.
        const isNotReady = !!part && this.account.isPartDirty(part) && !status[`is${part}FormValid`];
        this.isNotReady.set(isNotReady);
        this.enableSaveButton.set((activeId === '' || !!part) && !isNotReady && this.hasChanges());
      });
    combineLatest([toObservable(this.initialized), inject(ActivatedRoute).queryParamMap])
      .pipe(
        filter(([isThere, query]) => isThere && query.get('email') === '1'),
        delay(pauseMs),
        takeUntilDestroyed(),
      )
      .subscribe(() => {
        this.openSignInEmail();
      });
  }

  ionViewWillLeave(): void {
    if (this.account.isDirty()) this.account.reset();
  }

  /** Called when the patient taps this page in the menu while it is open. */
  override refreshData(): void {
    void this.cancel().then((mayGoOn) => {
      if (mayGoOn) this.data.refresh();
    });
  }

  /**
   * Closes the open section; with unsaved changes, asks first whether to discard them. Answers false if the patient
   * keeps them.
   */
  cancel(): Promise<boolean> {
    this.leaving ??= this.askToLeave().finally(() => {
      this.leaving = undefined;
    });
    return this.leaving;
  }

  private async askToLeave(): Promise<boolean> {
    this.isNavigating.set(true);
    try {
      await Promise.allSettled([this.saving]); // only then is it known what is unsaved
      if (!this.isDirty()) {
        this.collapseAll();
        return true;
      }
      if (!(await askToDiscard(this.overlays))) return false;
      this.emailSection()?.resetDisableEmailPortal();
      this.data.refresh();
      return true;
    } finally {
      this.isNavigating.set(false);
    }
  }

  /** Opens the chosen section. Ignores events that bubble up from fields inside it. */
  protected selectionChanged({ target, currentTarget, detail }: CustomEvent<{ value?: string }>): void {
    if (target === currentTarget) this.open(detail.value ?? '');
  }

  protected navigateTo(path: string): void {
    void this.navigation.navigateForward(`${appRoutePaths.myAccount}/${path}`);
  }

  /** Opens the sign-in email address, to which the practice's mails link. */
  private openSignInEmail(): void {
    const { EmailAddress } = MyAccountSectionIdEnum;
    const hasAddresses = this.sections.some(({ id }) => id === EmailAddress);
    this.activeSectionName.set(hasAddresses ? EmailAddress : 'account-settings');
    setTimeout(() => void this.emailSection()?.setFocusPortalEmail(this.scrollContent()), unfoldingMs);
  }

  /** Saves the open section, then the others with changes. Stops at the first one that can't be saved, and opens it. */
  private async saveChanges(): Promise<void> {
    const toastsClosed = this.overlays.closeToasts(); // toasts of the last try
    const openId = this.activeSectionName();
    const sections = this.sections.toSorted((one, other) => Number(other.id === openId) - Number(one.id === openId));
    const hasChanges = this.isDirty();
    for (const { id, part } of sections) {
      if (!part || !this.account.isPartDirty(part)) continue;
      const result = lastValueFrom(this.saveResult$, { defaultValue: false });
      this.account.triggerSave(part);
      if (await result) continue;
      this.openRefused(id);
      return;
    }
    this.collapseAll();
    if (hasChanges) void toastsClosed.then(() => this.toasts.success('my-account.SAVED'));
    this.feedback
      .checkAndEmitFeedbackDisplay(FeedbackTypeEnum.PatientPortal, FeedbackAreaEnum.PatientDemographics)
      .subscribe();
  }

  private isDirty(): boolean {
    // A record that was never loaded has no changes, nor has one that a sign-out has made the app forget.
    if (!this.data.value() || isEmptyObject(this.account.account)) return false;
    this.account.triggerCheckDirty();
    return this.account.isDirty();
  }

  private open(sectionId: string): void {
    this.activeSectionName.set(sectionId);
    // Scrolls to the opened section: a long one that closes above it moves it away.
    setTimeout(() => this.findOpenHeader()?.scrollIntoView({ block: 'nearest' }), unfoldingMs);
  }

  /** Opens a section that couldn't be saved, with the focus on its first wrong field. */
  private openRefused(sectionId: string): void {
    if (sectionId === this.activeSectionName()) return; // the focus stays in the field where the patient typed
    this.open(sectionId);
    setTimeout(() => {
      (this.findWrong() ?? this.findOpenHeader()?.shadowRoot?.querySelector('button'))?.focus();
    }, unfoldingMs);
  }

  /** Puts the focus on what keeps the open section from being saved. */
  protected async showWrong(): Promise<void> {
    this.view.detectChanges(); // marks the field that the patient has just left
    const wrong = this.findWrong();
    if (wrong) wrong.focus();
    // Only the sign-in address can keep a section from being saved without being wrong: until it is verified.
    else await this.emailSection()?.setFocusPortalEmail(this.scrollContent());
    document.activeElement?.closest('.field')?.scrollIntoView({ block: 'nearest' }); // with its label and its error
  }

  /** The first field of the open section that is missing or wrong. */
  private findWrong(): HTMLElement | null | undefined {
    return this.findOpenHeader()?.parentElement?.querySelector('.wrong :is(input, button)');
  }

  /** Closes the open section, and puts the focus on its heading. */
  private collapseAll(): void {
    const header = this.findOpenHeader();
    this.activeSectionName.set('');
    header?.shadowRoot?.querySelector('button')?.focus();
  }

  private findOpenHeader(): Element | undefined {
    const at = this.sections.findIndex(({ id }) => id === this.activeSectionName());
    return this.page.querySelectorAll('ion-accordion > ion-item')[at];
  }
}
