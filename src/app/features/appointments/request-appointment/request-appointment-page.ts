/*
 * Loads providers, their facilities and the appointment types, and turns the patient's choices
 * into a search for free times. Choices flow one way: the loaded providers fill the provider list,
 * the chosen providers decide which facilities are offered, and selections that are no longer
 * offered are dropped. After a reload the same path runs again without losing choices that still
 * fit. A successful search leads to the page with the free times.
 */
import { Component, computed, DestroyRef, effect, inject, untracked } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { type FormControl, ReactiveFormsModule } from '@angular/forms';
import { IonContent } from '@ionic/angular/ion-content';
import { IonText } from '@ionic/angular/ion-text';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { EMPTY, forkJoin, map, type Observable, of, switchMap, tap } from 'rxjs';
import type {
  AppointmentTypeDto,
  AssignedProviderDto,
  ProviderFacilityDto,
} from '../../../api/portal/appointment-request';
import { LoadFailedComponent } from '../../../base/feedback/load-failed-component';
import { withLoader } from '../../../base/feedback/with-loader';
import { exclusive } from '../../../base/helpers/exclusive';
import { LeaveRef, takeUntilLeave } from '../../../base/helpers/leave-ref';
import { ListOption } from '../../../base/helpers/list-option';
import { appRoutePaths } from '../../../core/routes/app-route-paths';
import { FormValidatorDirective } from '../../../shared/forms/form-validator-directive';
import { isInvalid } from '../../../shared/forms/is-invalid';
import { pageData } from '../../../shared/pages/page-data';
import { RefreshablePage } from '../../../shared/pages/refreshable-page';
import { BottomNavComponent } from '../../../shared/widgets/bottom-nav-component';
import { DatePickerComponent } from '../../../shared/widgets/date-picker-component';
import { FieldComponent } from '../../../shared/widgets/field-component';
import { SelectComponent } from '../../../shared/widgets/select-component';
import { AppointmentService } from '../list/appointment-service';
import { RequestAppointmentFormModel } from './request-appointment-form-model';

/**
 * Keyed by provider uid. Null, an empty list and a missing key all mean that the provider works
 * nowhere.
 */
type Facilities = Readonly<Record<string, readonly ProviderFacilityDto[] | null>>;

interface Choices {
  /** Only providers who work at some facility. */
  readonly assignedProviders: readonly AssignedProviderDto[];
  readonly facilitiesByProviderUid: Facilities;
  readonly types: readonly AppointmentTypeDto[];
}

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
    IonText,
    LoadFailedComponent,
    ReactiveFormsModule,
    SelectComponent,
    TranslatePipe,
  ],
  providers: [LeaveRef],
})
export class RequestAppointmentPage extends RefreshablePage {
  private readonly appointments = inject(AppointmentService);
  private readonly navigation = inject(NavController);
  private readonly destroyRef = inject(DestroyRef);

  protected readonly choices = pageData(this.isOnScreen, () => this.fetchData());
  readonly isLoading = this.choices.isLoading;
  /**
   * Tells an answer without providers from no answer yet; assignedProviders is empty in both
   * cases.
   */
  protected readonly initialized = computed(() => !!this.choices.value());
  private readonly assignedProviders = computed(() => this.choices.value()?.assignedProviders ?? []);
  private readonly facilitiesByProviderUid = computed(() => this.choices.value()?.facilitiesByProviderUid ?? {});
  protected readonly hasNoProvidersAvailable = computed(() => this.assignedProviders().length === 0);

  protected readonly form = new RequestAppointmentFormModel();
  private readonly isFormInvalid = isInvalid(this.form.formGroup);
  /**
   * A disabled group has the status DISABLED and not INVALID, and the form is disabled when there
   * are no providers. Without the second test the search could start then.
   */
  protected readonly formValid = computed(() => !this.isFormInvalid() && !this.hasNoProvidersAvailable());
  protected readonly isProviderMissing = isInvalid(this.form.controls.providerUids);
  /**
   * Makes the form's choice a signal, so that the facilities below follow it. The initial value
   * matches the empty control.
   */
  private readonly chosenProviders = toSignal(this.form.controls.providerUids.valueChanges, { initialValue: [] });

  protected readonly assignedProviderDataSource = computed(() =>
    this.assignedProviders().map((provider) => new ListOption(provider.providerUid, provider.providerDisplayName)),
  );
  /** The facilities where the chosen providers work, each once. */
  protected readonly availableFacilities = computed(() => {
    // A chosen uid may be missing from the facilities after a reload, hence the empty fallback.
    const facilities = this.chosenProviders().flatMap((uid) => this.facilitiesByProviderUid()[uid] ?? []);
    // The Map keeps one entry per uid, at its first position: Hill and Lane from one provider and
    // Lane from another give Hill, Lane.
    const names = new Map(facilities.map(({ uid, name }) => [uid, name]));
    return [...names].map(([uid, name]) => new ListOption(uid, name));
  });
  /**
   * The first option has no value, so the patient can take back a choice.
   */
  protected readonly appointmentTypeDataSource = computed(() => [
    new ListOption(null, ''),
    ...(this.choices.value()?.types ?? []).map(({ rid, name }) => new ListOption(rid, name)),
  ]);

  constructor() {
    super();
    effect(() => {
      const options = this.assignedProviderDataSource();
      // Before the first answer the options are empty too, and offerProviders would take that for
      // no providers and disable the form.
      if (!this.initialized()) return;
      // Setting form values runs listeners. Untracked, whatever they read can't make this effect
      // run again; only new options or the first answer do.
      untracked(() => {
        this.offerProviders(options);
      });
    });
    // Runs when the chosen providers or their facilities change. It writes facilityUids but
    // doesn't depend on it, so it can't trigger itself.
    effect(() => {
      keepOffered(this.form.controls.facilityUids, this.availableFacilities());
    });
  }

  override refreshData(): void {
    this.choices.refresh();
  }

  protected readonly search = exclusive(() => {
    // Checked here as well, so an unfit form sends nothing however the search was started.
    if (!this.formValid()) return EMPTY;
    // A new object, so filling in the facilities below doesn't tick them in the form. There, an
    // empty choice goes on meaning all of them.
    const slotSearch = this.form.formGroup.getRawValue();
    if (slotSearch.facilityUids.length === 0)
      slotSearch.facilityUids = this.availableFacilities().map(({ value }) => value);
    // Covers all assigned providers, not just the chosen ones. The two maps lead from rid to uid,
    // such as 1 to 'hill'; AvailableAppointmentPage passes them on again when it repeats the
    // search.
    const facilities = this.assignedProviders().flatMap(
      ({ providerUid }) => this.facilitiesByProviderUid()[providerUid] ?? [],
    );
    // The tap comes after takeUntilLeave, so an answer that arrives once the patient has left
    // doesn't pull them to the next page.
    return this.appointments
      .searchAvailableSlots(
        slotSearch,
        new Map(facilities.map(({ rid, uid }) => [rid, uid])),
        new Map(this.assignedProviders().map(({ providerRid, providerUid }) => [providerRid, providerUid])),
      )
      .pipe(
        withLoader(),
        takeUntilLeave(this.leaveRef, this.destroyRef),
        tap(() => void this.navigation.navigateForward(appRoutePaths.availableAppointment)),
      );
  });

  protected cancel(): void {
    const requester = this.appointments.appointmentRequesterSubject.value;
    // The requester is empty unless another page has set it; then the way back leads to the
    // appointments.
    void this.navigation.navigateBack(requester || appRoutePaths.appointments);
  }

  private fetchData(): Observable<Choices> {
    // The facilities are asked for by provider uid, so they have to wait for the providers, while
    // the types load alongside. If one request fails, the whole load fails. Providers without a
    // facility are left out here, which is what the rest of the page relies on.
    return forkJoin([this.appointments.getAssignedProviders(), this.appointments.getAppointmentTypes()]).pipe(
      switchMap(([providers, types]) =>
        this.fetchFacilities(providers ?? []).pipe(
          map((facilitiesByProviderUid) => ({
            assignedProviders: (providers ?? []).filter(
              ({ providerUid }) => facilitiesByProviderUid[providerUid]?.length,
            ),
            facilitiesByProviderUid,
            types,
          })),
        ),
      ),
    );
  }

  private fetchFacilities(providers: readonly AssignedProviderDto[]): Observable<Facilities> {
    const uids = providers.map(({ providerUid }) => providerUid);
    // Without providers there is nothing to ask, but an empty answer still has to be emitted, or
    // the page would never learn that the load is done.
    return uids.length > 0 ? this.appointments.getProvidersFacilities(uids) : of({});
  }

  /** Selects the first provider until the patient has chosen. */
  private offerProviders(options: readonly ListOption<string>[]): void {
    const { providerUids } = this.form.controls;
    // Runs after each load, so a form that was disabled for lack of providers becomes usable once
    // there are some.
    if (options.length > 0) this.form.formGroup.enable();
    else this.form.formGroup.disable();
    // Setting a value by code leaves the control pristine, so the first provider is selected
    // afresh after each load until the patient has touched the list. From then on a selection can
    // only shrink, even to none, which makes the form invalid.
    if (providerUids.pristine) providerUids.setValue(options.slice(0, 1).map(({ value }) => value));
    else keepOffered(providerUids, options);
  }
}

/** Unselects what the list no longer offers. */
function keepOffered(control: FormControl<string[]>, options: readonly ListOption<string>[]): void {
  // Keeps the order of the choice and adds nothing: with 'hill' chosen and just 'lane' offered,
  // the result is empty.
  control.setValue(control.value.filter((chosen) => options.some(({ value }) => value === chosen)));
}
