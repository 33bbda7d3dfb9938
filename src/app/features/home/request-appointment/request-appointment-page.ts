import { Component, computed, DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ReactiveFormsModule } from '@angular/forms';
import { IonContent } from '@ionic/angular/ion-content';
import { IonSkeletonText } from '@ionic/angular/ion-skeleton-text';
import { IonText } from '@ionic/angular/ion-text';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { finalize, map, type Observable, of, Subscription, switchMap, tap } from 'rxjs';
import type { AssignedProviderDto, ProviderFacilityDto } from '../../../api/portal/appointment-request';
import { appRoutePaths } from '../../../core/routes/app-route-paths';
import { LoadFailedComponent } from '../../../shared/feedback/load-failed-component';
import { withLoader } from '../../../shared/feedback/with-loader';
import { FormValidatorDirective } from '../../../shared/forms/form-validator-directive';
import { isInvalid } from '../../../shared/forms/is-invalid';
import { LeaveRef, takeUntilLeave } from '../../../shared/helpers/leave-ref';
import { ListOption } from '../../../shared/helpers/list-option';
import { BottomNavComponent } from '../../../shared/widgets/bottom-nav-component';
import { DatePickerComponent } from '../../../shared/widgets/date-picker-component';
import { FieldComponent } from '../../../shared/widgets/field-component';
import { SelectComponent } from '../../../shared/widgets/select-component';
import { AppointmentService } from '../appointments/appointment-service';
import { RequestAppointmentFormModel } from './request-appointment-form-model';
import { tellNoConnection } from '../../../shared/feedback/tell-no-connection';

/** Asks what kind of appointment the patient would like, and looks for free times. */
@Component({
  selector: 'kpt-request-appointment',
  templateUrl: './request-appointment-page.html',
  imports: [
    BottomNavComponent,
    DatePickerComponent,
    FieldComponent,
    FormValidatorDirective,
    IonContent,
    IonSkeletonText,
    IonText,
    LoadFailedComponent,
    ReactiveFormsModule,
    SelectComponent,
    TranslatePipe,
  ],
  providers: [LeaveRef],
})
export class RequestAppointmentPage {
  private readonly appointments = inject(AppointmentService);
  private readonly navigation = inject(NavController);
  private readonly leaveRef = inject(LeaveRef);
  private readonly destroyRef = inject(DestroyRef);
  private readonly translate = inject(TranslateService);

  protected readonly form = new RequestAppointmentFormModel();
  private readonly isFormInvalid = isInvalid(this.form.formGroup);
  protected readonly isProviderMissing = isInvalid(this.form.controls.providerUids);
  protected readonly formValid = computed(() => !this.isFormInvalid() && !this.hasNoProvidersAvailable());

  protected readonly assignedProviders = signal<readonly AssignedProviderDto[]>([]);
  protected readonly assignedProviderDataSource = computed(() =>
    this.assignedProviders().map((provider) => new ListOption(provider.providerUid, provider.providerDisplayName)),
  );
  protected readonly availableFacilities = signal<readonly ListOption<string>[]>([]);
  protected readonly appointmentTypeDataSource = signal<readonly ListOption<number | null>[]>([]);
  protected readonly hasNoProvidersAvailable = signal(false);
  /** From then on the choices are the patient's. */
  protected readonly initialized = signal(false);
  protected readonly isLoading = signal(false);
  protected readonly hasFailed = signal(false);
  private facilitiesByProviderUid: Readonly<Record<string, readonly ProviderFacilityDto[]>> = {};
  private searching = Subscription.EMPTY;

  constructor() {
    this.form.controls.providerUids.valueChanges.pipe(takeUntilDestroyed()).subscribe((providerUids) => {
      this.updateAvailableFacilities(providerUids);
    });
  }

  ionViewWillEnter(): void {
    this.fetchData();
  }

  ionViewDidLeave(): void {
    this.leaveRef.leave();
  }

  protected fetchData(): void {
    this.hasFailed.set(false);
    this.isLoading.set(true);
    this.lookUp(this.fetchProviders())
      .pipe(
        finalize(() => {
          this.isLoading.set(false);
        }),
      )
      .subscribe(() => {
        this.initialized.set(true);
      });
    this.lookUp(this.appointments.getAppointmentTypes()).subscribe((types) => {
      this.appointmentTypeDataSource.set([
        new ListOption(null, ''),
        ...types.map(({ rid, name }) => new ListOption(rid, name)),
      ]);
    });
  }

  protected search(): void {
    if (!this.formValid() || !this.searching.closed) return;
    const wish = this.form.formGroup.getRawValue();
    if (wish.facilityUids.length === 0) wish.facilityUids = this.availableFacilities().map(({ value }) => value);
    const facilities = Object.values(this.facilitiesByProviderUid).flat();
    this.searching = this.appointments
      .searchAvailableSlots(
        wish,
        new Map(facilities.map(({ rid, uid }) => [rid, uid])),
        new Map(this.assignedProviders().map(({ providerRid, providerUid }) => [providerRid, providerUid])),
      )
      .pipe(withLoader(), tellNoConnection(this.translate), takeUntilLeave(this.leaveRef, this.destroyRef))
      .subscribe(() => void this.navigation.navigateForward('/app/pages/appointments/available-appointment'));
  }

  protected cancel(): void {
    const requester = this.appointments.appointmentRequesterSubject.value;
    void this.navigation.navigateBack(requester || appRoutePaths.appointments);
  }

  private lookUp<T>(request: Observable<T>): Observable<T> {
    return request.pipe(
      takeUntilLeave(this.leaveRef, this.destroyRef),
      tap({
        error: () => {
          this.hasFailed.set(true);
        },
      }),
    );
  }

  private fetchProviders(): Observable<unknown> {
    return this.appointments.getAssignedProviders().pipe(
      map((providers) => providers ?? []),
      tap((providers) => {
        this.updateAssignedProviderDataSource(providers);
      }),
      switchMap((providers) => {
        const uids = providers.map(({ providerUid }) => providerUid);
        const facilities$ =
          uids.length > 0
            ? this.appointments.getProvidersFacilities(uids)
            : of<Record<string, ProviderFacilityDto[]>>({});
        return facilities$.pipe(
          tap((facilities) => {
            this.facilitiesByProviderUid = facilities;
            this.updateAssignedProviders(providers, facilities);
          }),
        );
      }),
    );
  }

  /** Who works nowhere can't be asked for. */
  private updateAssignedProviders(
    providers: readonly AssignedProviderDto[],
    facilities: Readonly<Record<string, readonly ProviderFacilityDto[]>>,
  ): void {
    this.updateAssignedProviderDataSource(providers.filter(({ providerUid }) => facilities[providerUid]?.length));
  }

  /** The first one is chosen for the patient, once. Who is not there any more can't stay chosen. */
  private updateAssignedProviderDataSource(providers: readonly AssignedProviderDto[]): void {
    this.assignedProviders.set(providers);
    this.hasNoProvidersAvailable.set(providers.length === 0);
    if (providers.length > 0) this.form.formGroup.enable();
    else this.form.formGroup.disable();
    const { providerUids } = this.form.controls;
    const offered = providers.map(({ providerUid }) => providerUid);
    providerUids.setValue(
      this.initialized() ? providerUids.value.filter((uid) => offered.includes(uid)) : offered.slice(0, 1),
    );
  }

  /** Providers may share a place. */
  private updateAvailableFacilities(providerUids: readonly string[]): void {
    const facilities = providerUids.flatMap((uid) => this.facilitiesByProviderUid[uid] ?? []);
    const names = new Map(facilities.map(({ uid, name }) => [uid, name]));
    this.availableFacilities.set([...names].map(([uid, name]) => new ListOption(uid, name)));
    const { facilityUids } = this.form.controls;
    facilityUids.setValue(facilityUids.value.filter((uid) => names.has(uid)));
  }
}
