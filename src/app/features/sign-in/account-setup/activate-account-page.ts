import { Component, computed, DestroyRef, inject, linkedSignal, signal } from '@angular/core';
import { FormGroup, ReactiveFormsModule } from '@angular/forms';
import { ActivatedRoute } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInput } from '@ionic/angular/ion-input';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { arrowBackOutline, arrowForwardOutline } from 'ionicons/icons';
import { catchError, EMPTY, from, map, merge, type Observable, switchMap, tap } from 'rxjs';
import { BadRequestError, LockedError, NotFoundError, SessionTimedOutError } from '../../../base/errors/errors';
import { focusTitleOfEachStep } from '../../../base/feedback/focus-keeper';
import { Overlays } from '../../../base/feedback/overlays';
import { exclusive } from '../../../base/helpers/exclusive';
import { LeaveRef, takeUntilLeave } from '../../../base/helpers/leave-ref';
import { toMarkup } from '../../../base/helpers/to-markup';
import { deviceId } from '../../../base/native/device-id';
import { appRoutePaths } from '../../../core/routes/app-route-paths';
import { AuthService } from '../../../core/session/auth-service';
import { JwtHelper } from '../../../core/token/jwt-helper';
import { birthDateValidators } from '../../../shared/forms/birth-date-validators';
import { minLengthValidator, requiredValidator } from '../../../shared/forms/control-validators';
import { EnterGoesOnDirective } from '../../../shared/forms/enter-goes-on-directive';
import { isInvalid } from '../../../shared/forms/is-invalid';
import { textControl } from '../../../shared/forms/text-control';
import { DefaultLayoutComponent } from '../../../shared/sign-in-frame/default-layout-component';
import { LoginFooterComponent } from '../../../shared/sign-in-frame/login-footer-component';
import { LoginHeaderComponent } from '../../../shared/sign-in-frame/login-header-component';
import { BirthDateFieldComponent } from '../../../shared/widgets/birth-date-field-component';
import { FieldComponent } from '../../../shared/widgets/field-component';
import { ProblemComponent } from '../../../shared/widgets/problem-component';
import { AccessCodeService } from './access-code-service';
import { SafeHtmlComponent } from './safe-html-component';

const ActivateAccountModeEnum = { AccessCode: 'access-code', DobCheck: 'dob-check' } as const;
type ActivateAccountModeEnum = (typeof ActivateAccountModeEnum)[keyof typeof ActivateAccountModeEnum];

const wrongAnswers = [BadRequestError, LockedError, NotFoundError, SessionTimedOutError];

/** Checks the practice's code and then the date of birth, before a person can set up an account. */
@Component({
  selector: 'kpt-activate-account',
  templateUrl: './activate-account-page.html',
  providers: [LeaveRef],
  imports: [
    BirthDateFieldComponent,
    DefaultLayoutComponent,
    EnterGoesOnDirective,
    FieldComponent,
    IonButton,
    IonIcon,
    IonInput,
    LoginFooterComponent,
    LoginHeaderComponent,
    ProblemComponent,
    ReactiveFormsModule,
    SafeHtmlComponent,
    TranslatePipe,
  ],
})
export class ActivateAccountPage {
  private readonly accessCodes = inject(AccessCodeService);
  private readonly auth = inject(AuthService);
  private readonly leaveRef = inject(LeaveRef);
  private readonly destroyRef = inject(DestroyRef);
  private readonly navigation = inject(NavController);
  private readonly overlays = inject(Overlays);
  private readonly route = inject(ActivatedRoute);

  protected readonly formAccessCode = new FormGroup({
    accessCode: textControl('', requiredValidator, minLengthValidator(6)),
  });
  protected readonly formDob = new FormGroup({
    birthDate: textControl('', ...birthDateValidators()),
  });
  private readonly isCodeInvalid = isInvalid(this.formAccessCode);
  private readonly isDobInvalid = isInvalid(this.formDob);

  protected readonly mode = signal<ActivateAccountModeEnum>(ActivateAccountModeEnum.AccessCode);
  protected readonly isGuardian = signal(false);
  protected readonly isGuarantor = signal(false);
  protected readonly patientName = signal('');
  /** Safe inside markup, and without a last dot, since it ends a sentence. */
  protected readonly patientNameNoDot = computed(() => toMarkup(this.patientName().replace(/\.$/, '')));

  protected readonly isAtCode = computed(() => this.mode() === ActivateAccountModeEnum.AccessCode);
  protected readonly form = computed(() => (this.isAtCode() ? this.formAccessCode : this.formDob));
  protected readonly isFormInvalid = computed(() => (this.isAtCode() ? this.isCodeInvalid() : this.isDobInvalid()));
  /** Why the step's last answer was refused: a key of the dictionary. */
  protected readonly problem = linkedSignal({ source: this.mode, computation: () => '' });
  protected readonly isRefused = computed(() => !!this.problem() && !this.next.isRunning());
  protected readonly title = computed(() => {
    if (this.isAtCode()) return 'landing.ACTIVATE_ACCOUNT';
    if (this.isGuardian()) return 'account-setup.GUARDIAN_ACCOUNT';
    return this.isGuarantor() ? 'account-setup.GUARANTOR_ACCOUNT' : 'account-setup.CONFIRM_IDENTITY';
  });

  /** Whether both checks are passed; before that, leaving the page ends the session. */
  isActivated = false;
  protected readonly icons = { arrowBackOutline, arrowForwardOutline };

  constructor() {
    focusTitleOfEachStep(this.mode);
    merge(this.formAccessCode.valueChanges, this.formDob.valueChanges).subscribe(() => {
      this.problem.set('');
      void this.overlays.closeToasts();
    });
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

  /** Never runs twice at once: each wrong answer counts towards the lock. */
  protected readonly next = exclusive(() => {
    if (this.isFormInvalid()) return EMPTY;
    void this.overlays.closeToasts();
    return from(deviceId()).pipe(
      switchMap((uuid) => (this.isAtCode() ? this.verifyCode(uuid) : this.verifyDob(uuid))),
      takeUntilLeave(this.leaveRef, this.destroyRef),
      catchError((failure: unknown) => {
        this.handleVerifyError(failure);
        return EMPTY;
      }),
    );
  });

  protected back(): void {
    if (this.isAtCode()) {
      this.navigateToLogin();
      return;
    }
    this.formAccessCode.reset();
    this.mode.set(ActivateAccountModeEnum.AccessCode);
  }

  protected navigateToLogin(): void {
    void this.navigation.navigateRoot(appRoutePaths.loginForm);
  }

  /** Fills in the code that a mailed link brings, also when the page is open already. */
  private subscribeToObservables(): void {
    this.route.queryParamMap.pipe(takeUntilLeave(this.leaveRef, this.destroyRef)).subscribe((query) => {
      const accessCode = query.get('code');
      if (accessCode) this.formAccessCode.setValue({ accessCode });
      this.mode.set(ActivateAccountModeEnum.AccessCode);
    });
  }

  private verifyCode(uuid: string): Observable<unknown> {
    const code = this.formAccessCode.getRawValue().accessCode.trim();
    return this.accessCodes.verifyCode({ code, deviceId: uuid }).pipe(
      tap((token) => {
        this.isGuardian.set(JwtHelper.isGuardian(token));
        this.isGuarantor.set(JwtHelper.isGuarantor(token));
        this.patientName.set(
          JwtHelper.getPreferredName(token) || JwtHelper.getFirstName(token) || JwtHelper.getLastName(token) || '',
        );
        this.formDob.reset(); // the last code may have been another patient's
        this.mode.set(ActivateAccountModeEnum.DobCheck);
      }),
    );
  }

  private verifyDob(uuid: string): Observable<unknown> {
    const { birthDate } = this.formDob.getRawValue();
    return this.accessCodes.dobCheck({ birthDate, deviceId: uuid }).pipe(
      switchMap(() => {
        this.isActivated = true;
        return this.navigation.navigateRoot(appRoutePaths.accountSetup);
      }),
    );
  }

  private handleVerifyError(failure: unknown): void {
    this.problem.set('');
    if (!wrongAnswers.some((type) => failure instanceof type)) throw failure;
    const isLocked = failure instanceof LockedError;
    const wrongDob = isLocked ? 'account-setup.ACCESS_LOCKED' : 'account-setup.DOB_DOES_NOT_MATCH';
    const problem = this.isAtCode() ? 'access-code.ACCESS_CODE_INVALID' : wrongDob;
    if (isLocked) void this.navigation.navigateRoot(appRoutePaths.loginForm, { state: { problem } });
    else this.problem.set(problem);
  }
}
