import { Component, computed, DestroyRef, inject, signal } from '@angular/core';
import { FormGroup, ReactiveFormsModule } from '@angular/forms';
import { ActivatedRoute } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInput } from '@ionic/angular/ion-input';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { arrowBackOutline, arrowForwardOutline } from 'ionicons/icons';
import { catchError, EMPTY, finalize, from, map, type Observable, switchMap } from 'rxjs';
import { BadRequestError, LockedError, NotFoundError, SessionTimedOutError } from '../../../core/errors/errors';
import { IdleService } from '../../../core/idle/idle-service';
import { AuthService } from '../../../core/session/auth-service';
import { JwtHelper } from '../../../core/session/jwt-helper';
import { Overlays } from '../../../shared/feedback/overlays';
import { tellNoConnection } from '../../../shared/feedback/tell-no-connection';
import { minLengthValidator, requiredValidator } from '../../../shared/forms/control-validators';
import { maxDateValidator, minDateValidator } from '../../../shared/forms/date-validators';
import { isInvalid } from '../../../shared/forms/is-invalid';
import { textControl } from '../../../shared/forms/text-control';
import { formatApiDate } from '../../../shared/helpers/date-formats';
import { startOfYesterday } from '../../../shared/helpers/date-helpers';
import { LeaveRef, takeUntilLeave } from '../../../shared/helpers/leave-ref';
import { deviceId } from '../../../shared/native/device-id';
import { DefaultLayoutComponent } from '../../../shared/sign-in-frame/default-layout-component';
import { LoginFooterComponent } from '../../../shared/sign-in-frame/login-footer-component';
import { LoginHeaderComponent } from '../../../shared/sign-in-frame/login-header-component';
import { DatePickerComponent } from '../../../shared/widgets/date-picker-component';
import { FieldComponent } from '../../../shared/widgets/field-component';
import { AccessCodeService } from './access-code-service';
import { SafeHtmlComponent } from './safe-html-component';

const ActivateAccountModeEnum = { AccessCode: 'access-code', DobCheck: 'dob-check' } as const;
type ActivateAccountModeEnum = (typeof ActivateAccountModeEnum)[keyof typeof ActivateAccountModeEnum];

const wrongAnswers = [BadRequestError, LockedError, NotFoundError, SessionTimedOutError];

/** Takes the practice's code and then the date of birth; who passes may set up an account. */
@Component({
  selector: 'kpt-activate-account',
  templateUrl: './activate-account-page.html',
  providers: [LeaveRef],
  imports: [
    DatePickerComponent,
    DefaultLayoutComponent,
    FieldComponent,
    IonButton,
    IonIcon,
    IonInput,
    LoginFooterComponent,
    LoginHeaderComponent,
    ReactiveFormsModule,
    SafeHtmlComponent,
    TranslatePipe,
  ],
})
export class ActivateAccountPage {
  private readonly accessCodes = inject(AccessCodeService);
  private readonly auth = inject(AuthService);
  private readonly idle = inject(IdleService);
  private readonly leaveRef = inject(LeaveRef);
  private readonly destroyRef = inject(DestroyRef);
  private readonly navigation = inject(NavController);
  private readonly overlays = inject(Overlays);
  private readonly route = inject(ActivatedRoute);
  private readonly translate = inject(TranslateService);

  protected readonly earliestString = '1900-01-01';
  protected readonly yesterdayString = formatApiDate(startOfYesterday());
  /** Where the wheels stand at first. */
  protected readonly defaultDateString = '2000-01-01';
  protected readonly dateWheels = 'MMMM D YYYY';

  protected readonly formAccessCode = new FormGroup({
    accessCode: textControl('', requiredValidator, minLengthValidator(6)),
  });
  protected readonly formDob = new FormGroup({
    birthDate: textControl(
      '',
      requiredValidator,
      minDateValidator(this.earliestString),
      maxDateValidator(this.yesterdayString),
    ),
  });
  private readonly isCodeInvalid = isInvalid(this.formAccessCode);
  private readonly isDobInvalid = isInvalid(this.formDob);

  protected readonly mode = signal<ActivateAccountModeEnum>(ActivateAccountModeEnum.AccessCode);
  protected readonly isLoading = signal(false);
  protected readonly isGuardian = signal(false);
  protected readonly isGuarantor = signal(false);
  protected readonly patientName = signal('');
  /** For the end of a sentence, and safe inside markup. */
  protected readonly patientNameNoDot = computed(() => escapeMarkup(this.patientName().replace(/\.$/, '')));

  protected readonly isAtCode = computed(() => this.mode() === ActivateAccountModeEnum.AccessCode);
  protected readonly form = computed(() => (this.isAtCode() ? this.formAccessCode : this.formDob));
  protected readonly isFormInvalid = computed(() => (this.isAtCode() ? this.isCodeInvalid() : this.isDobInvalid()));
  protected readonly title = computed(() => {
    if (this.isAtCode()) return 'landing.ACTIVATE_ACCOUNT';
    if (this.isGuardian()) return 'account-setup.GUARDIAN_ACCOUNT';
    return this.isGuarantor() ? 'account-setup.GUARANTOR_ACCOUNT' : 'account-setup.CONFIRM_IDENTITY';
  });

  /** Both checks are passed; until then every way out of the page ends the session that the code has opened. */
  isActivated = false;

  constructor() {
    addIcons({ arrowBackOutline, arrowForwardOutline });
  }

  ionViewWillEnter(): void {
    this.overlays.closeAllOverlays();
    this.subscribeToObservables();
  }

  ionViewWillLeave(): void {
    this.leaveRef.leave();
  }

  clearToken(): Observable<boolean> {
    return this.auth.logOut$(false).pipe(map(() => true));
  }

  protected next(): void {
    if (this.isLoading() || this.isFormInvalid()) return;
    if (this.isAtCode()) this.verifyCode(this.formAccessCode.getRawValue().accessCode.trim());
    else this.verifyDob(this.formDob.getRawValue().birthDate);
  }

  protected back(): void {
    if (this.isAtCode()) {
      this.navigateToLogin();
      return;
    }
    this.formAccessCode.reset();
    this.mode.set(ActivateAccountModeEnum.AccessCode);
  }

  protected navigateToLogin(): void {
    void this.navigation.navigateRoot('/login/login');
  }

  /** A mailed link brings the code along, also to the page that is open already. */
  private subscribeToObservables(): void {
    this.route.queryParamMap.pipe(takeUntilLeave(this.leaveRef, this.destroyRef)).subscribe((query) => {
      const accessCode = query.get('code');
      if (accessCode) this.formAccessCode.setValue({ accessCode });
      this.mode.set(ActivateAccountModeEnum.AccessCode);
    });
  }

  private verifyCode(code: string): void {
    this.send((uuid) => this.accessCodes.verifyCode({ code, deviceId: uuid })).subscribe((token) => {
      this.isGuardian.set(JwtHelper.isGuardian(token));
      this.isGuarantor.set(JwtHelper.isGuarantor(token));
      this.patientName.set(JwtHelper.getPreferredName(token) ?? '');
      this.mode.set(ActivateAccountModeEnum.DobCheck);
    });
  }

  private verifyDob(birthDate: string): void {
    this.send((uuid) =>
      this.accessCodes.dobCheck({ birthDate, deviceId: uuid }).pipe(
        switchMap(() => {
          this.isActivated = true;
          this.idle.start();
          return this.navigation.navigateRoot('/account-setup');
        }),
      ),
    ).subscribe();
  }

  /** Nothing can be pressed meanwhile: each wrong answer counts towards the lock. */
  private send<T>(request: (deviceId: string) => Observable<T>): Observable<T> {
    this.isLoading.set(true);
    this.overlays.closeToasts(); // they are about the last answer
    return from(deviceId()).pipe(
      switchMap(request),
      tellNoConnection(this.translate),
      takeUntilLeave(this.leaveRef, this.destroyRef),
      catchError((failure: unknown) => {
        this.handleVerifyError(failure);
        return EMPTY;
      }),
      finalize(() => {
        this.isLoading.set(false);
      }),
    );
  }

  private handleVerifyError(failure: unknown): void {
    if (!wrongAnswers.some((type) => failure instanceof type)) {
      reportError(failure);
      return;
    }
    const isLocked = failure instanceof LockedError;
    const wrongDob = isLocked ? 'account-setup.ACCESS_LOCKED' : 'account-setup.DOB_DOES_NOT_MATCH';
    const text = this.translate.instant(this.isAtCode() ? 'access-code.ACCESS_CODE_INVALID' : wrongDob) as string;
    void this.overlays.showDismissToast(text, 'error');
    if (isLocked) this.navigateToLogin();
  }
}

function escapeMarkup(text: string): string {
  return text.replace(/[&<>"']/g, (sign) => `&#${String(sign.charCodeAt(0))};`);
}
