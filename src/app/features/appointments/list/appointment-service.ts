import { inject, Injectable } from '@angular/core';
import { addMonths } from 'date-fns/addMonths';
import { differenceInCalendarDays } from 'date-fns/differenceInCalendarDays';
import { startOfDay } from 'date-fns/startOfDay';
import { startOfToday } from 'date-fns/startOfToday';
import { subMinutes } from 'date-fns/subMinutes';
import { BehaviorSubject, catchError, combineLatest, map, type Observable, of, Subject, switchMap, tap } from 'rxjs';
import type {
  AppointmentDto,
  AppointmentRecord,
  CheckInResultDto,
  PatientResponsibilityDto,
} from '../../../api/portal/appointment';
import {
  type AppointmentRequestDto,
  type AppointmentTypeDto,
  type AssignedProviderDto,
  type AvailableSlotDto,
  DayOfWeek,
  type ProviderFacilityDto,
} from '../../../api/portal/appointment-request';
import { PortalAppointmentsApi } from '../../../api/portal/portal-appointments-api';
import { SchedulerCachePatientAppointmentsApi } from '../../../api/scheduler-cache/scheduler-cache-patient-appointments-api';
import { SchedulerCachePatientAvailabilityApi } from '../../../api/scheduler-cache/scheduler-cache-patient-availability-api';
import { DateFormats } from '../../../base/helpers/date-formats';
import { asUtc, isAfter, readDate } from '../../../base/helpers/date-helpers';
import { LocalTimeZone } from '../../../core/language/local-time-zone';
import { RecentChanges } from '../../../core/requests/recent-changes';
import { PracticeConfigService } from '../../../core/session/practice-config-service';
import { UntilSignOut } from '../../../core/session/until-sign-out';
import { UserContextService } from '../../../core/session/user-context-service';
import { AccessLevel } from '../../../core/token/persona';
import { appointmentName, findSame } from './appointment-name';
import { type CheckInAvailability, defaultCheckInAvailability } from './check-in-availability';
import { JoinTimingService } from './join-timing-service';
import { maxLengthForAppointments } from './max-length-for-appointments';
import { SchedulerCacheFeatureFlagService } from './scheduler-cache-feature-flag-service';
import type { AppointmentSearchModel, SlotSearch, UidLookup } from './slot-search';

/** The last field of an appointment that is sent to ask what the patient owes. Those after it belong to claims. */
const lastFieldForResponsibility = 'PlaceOfServiceUid';

/** What the practice has confirmed of an appointment, though its next answers may lack it. */
interface ConfirmedChange {
  readonly rid: number;
  readonly isCheckedIn?: boolean;
  /** What the patient owed before a payment and after it, in US dollars. */
  readonly due?: { readonly before: number; readonly after: number };
}

/** What the app has of one patient's appointments. */
class PatientAppointments {
  list: AppointmentDto[] = [];
  search?: AppointmentSearchModel;
  slots: AvailableSlotDto[] | undefined;
}

/** Reads the patient's appointments, checks in to them, and requests new ones. */
@Injectable({ providedIn: 'root' })
export class AppointmentService {
  private readonly api = inject(PortalAppointmentsApi);
  private readonly cachedAppointments = inject(SchedulerCachePatientAppointmentsApi);
  private readonly cachedAvailability = inject(SchedulerCachePatientAvailabilityApi);
  private readonly schedulerCacheFlag = inject(SchedulerCacheFeatureFlagService);
  private readonly joinTiming = inject(JoinTimingService);
  private readonly practiceConfig = inject(PracticeConfigService);
  private readonly userContext = inject(UserContextService);
  private readonly recent = inject(RecentChanges);

  readonly maxLengthForAppointments = maxLengthForAppointments;
  readonly maxNumberOfAppointmentSlots = 50;

  private readonly kept = new UntilSignOut(() => new PatientAppointments());

  /** Emits the `appointmentCustomId` of an appointment that the patient has just checked in to. */
  readonly checkInSucceededSubject = new Subject<string>();
  /** Emits the `rid` of an appointment that has just been paid for. */
  readonly makePaymentSucceededSubject = new Subject<number>();
  /** The page from which the patient went to request an appointment. */
  readonly appointmentRequesterSubject = new BehaviorSubject('');

  // ---------- the list ----------

  /** As last read. Each reading gives every appointment a new `appointmentCustomId`. */
  get appointments(): readonly AppointmentDto[] {
    return this.kept.value.list;
  }

  /** From today to half a year ahead. */
  getAppointments(): Observable<AppointmentDto[]> {
    return this.userContext.forPatient((patientUid) => {
      const { value: kept } = this.kept; // a late answer doesn't come among the appointments of the next patient
      return this.fetchAppointments(patientUid).pipe(
        map((records) => this.parseDataAppointments(records).filter(({ countdown }) => countdown >= 0)),
        map((appointments) => appointments.map((one) => this.withChange(one))),
        tap((appointments) => {
          kept.list = appointments;
        }),
      );
    });
  }

  getAppointmentDetail(appointmentCustomId: string | null | undefined): AppointmentDto | undefined {
    return this.appointments.find((appointment) => appointment.appointmentCustomId === appointmentCustomId);
  }

  /**
   * Finds the appointment of a record in the list. One that is new, or has a new `rid`, is added. A record with the
   * `rid` of the series is older than an appointment that has left the series.
   */
  getParsedAppointment(record: AppointmentRecord | null | undefined): AppointmentDto {
    if (!record) throw new Error('appointment is required');
    const known = findSame(this.appointments, record);
    if (known && [known.rid, known.parentId].includes(record.rid)) return known;
    const appointment = toAppointment(record);
    this.kept.value.list = [...this.appointments.filter((one) => one !== known), appointment];
    return appointment;
  }

  parseDataAppointments(records: readonly AppointmentRecord[]): AppointmentDto[] {
    return records.map(toAppointment);
  }

  // ---------- checking in ----------

  checkInAppointment(appointment: AppointmentDto): Observable<CheckInResultDto> {
    return this.userContext
      .forPatient((patientUid) =>
        this.api.v1PatientsPatientUidAppointmentsAppointmentRidCheckInPut(
          { ...appointment },
          patientUid,
          String(appointment.rid),
        ),
      )
      .pipe(
        tap(({ key }) => {
          this.confirm(appointment, { rid: key, isCheckedIn: true });
        }),
      );
  }

  /** Keeps in mind that a part of what was `due` has been paid. Answers the appointment's `rid` from now on. */
  confirmPayment(appointment: AppointmentDto, newRid: number | null | undefined, due: number, paid: number): number {
    const rid = newRid ?? appointment.rid;
    this.confirm(appointment, { rid, due: { before: due, after: Number((due - paid).toFixed(2)) } });
    return rid;
  }

  getPatientResponsibility(appointment: AppointmentRecord): Observable<PatientResponsibilityDto> {
    const { due, rid } = this.changeOf(appointment);
    return this.userContext
      .forPatient((patientUid) => {
        const ask = this.api.v1PatientsPatientUidAppointmentsPatientResponsibilityGet;
        const [, ...keys] = ask.args.map(({ key }) => key);
        const fields: Readonly<Record<string, unknown>> = { ...appointment };
        const values = keys
          .slice(0, keys.indexOf(lastFieldForResponsibility) + 1)
          .map((key) => fields[key.charAt(0).toLowerCase() + key.slice(1)]);
        return (ask as (...values: unknown[]) => Observable<PatientResponsibilityDto>)(patientUid, ...values);
      })
      .pipe(
        map(({ patientResponsbility: amount = null }) => (due?.before === amount ? due.after : amount)),
        catchError((failure: unknown) => {
          if (due && rid === appointment.rid) return of(due.after); // a late copy may not know the new `rid`
          throw failure;
        }),
        map((patientResponsbility) => ({ patientResponsbility })),
      );
  }

  /** Emits again when time changes the answer. */
  getCheckInAvailability(appointment: AppointmentDto | null | undefined): Observable<CheckInAvailability> {
    if (!appointment || appointment.isFreeAvailability) return of(defaultCheckInAvailability);
    const { startUtc, endUtc, countdown } = appointment;
    return combineLatest([
      this.practiceConfig.practiceConfigCache$(),
      this.joinTiming.nowAndAtEventChange(appointment),
    ]).pipe(
      map(([{ enableSelfCheckIn, requirePaymentForSelfCheckIn = false }]) => {
        const checkedIn = !enableSelfCheckIn || !!appointment.hasPatientCheckedIn;
        return {
          visible: !checkedIn && countdown === 0 && !this.joinTiming.isAppointmentEnded(startUtc, endUtc),
          disabled: checkedIn || requirePaymentForSelfCheckIn,
          requirePayment: requirePaymentForSelfCheckIn,
          checkedIn,
          allowCheckIn: this.userContext.accessLevel !== AccessLevel.LimitedAccess,
        };
      }),
    );
  }

  // ---------- requesting an appointment ----------

  getAssignedProviders(): Observable<AssignedProviderDto[] | null> {
    return this.userContext
      .forPatient((patientUid) => this.api.v1PatientsPatientUidAssignedProvidersGet(patientUid))
      .pipe(map(({ items }) => (items?.length ? items : null)));
  }

  /** Null: the patient has none. */
  getProvider(): Observable<unknown> {
    return this.userContext
      .forPatient((patientUid) => this.api.v1PatientsPatientUidProvidersGet(patientUid))
      .pipe(map(({ items }) => items?.[0] ?? null));
  }

  /** Null: the patient has none. */
  getFacility(): Observable<unknown> {
    return this.userContext
      .forPatient((patientUid) => this.api.v1PatientsPatientUidFacilitiesGet(patientUid))
      .pipe(map(([facility = null]) => facility));
  }

  /** By provider. */
  getProvidersFacilities(providerUids: string[]): Observable<Record<string, ProviderFacilityDto[] | null>> {
    return this.userContext.forPatient((patientUid) =>
      this.api.v1PatientsPatientUidProviderFacilitiesGet(providerUids, patientUid),
    );
  }

  getAppointmentTypes(): Observable<AppointmentTypeDto[]> {
    return this.userContext
      .forPatient((patientUid) => this.api.v1PatientsPatientUidAppointmentTypesGet(patientUid))
      .pipe(map(({ items }) => (items ?? []).filter(({ inactive }) => !inactive)));
  }

  get appointmentSearchModel(): AppointmentSearchModel | undefined {
    return this.kept.value.search;
  }

  get availableSlots(): AvailableSlotDto[] | undefined {
    return this.kept.value.slots;
  }
  set availableSlots(slots: AvailableSlotDto[] | undefined) {
    this.kept.value.slots = slots;
  }

  /** Puts the free times into `availableSlots`. */
  searchAvailableSlots(
    search: SlotSearch,
    facilityUidLookup: UidLookup,
    providerUidLookup: UidLookup,
  ): Observable<true> {
    this.kept.value.search = { ...search, facilityUidLookup, providerUidLookup };
    return this.userContext
      .forPatient((patientUid) => this.fetchSlots(patientUid, search))
      .pipe(
        map((slots) => {
          this.availableSlots = slots.map((slot) => ({
            ...slot,
            startDateTime: withoutZone(slot.startDateTime),
            endDateTime: withoutZone(slot.endDateTime),
            facilityUid: facilityUidLookup.get(slot.facilityRid),
            providerUid: providerUidLookup.get(slot.providerRid),
          }));
          return true;
        }),
      );
  }

  requestAppointment(request: AppointmentRequestDto): Observable<unknown> {
    return this.userContext.forPatient((patientUid) =>
      this.api.v1PatientsPatientUidAppointmentRequestsPost(request, patientUid),
    );
  }

  /** Keeps a payment or a check-in, under the appointment's old `rid` and under its new one. */
  private confirm(appointment: AppointmentDto, change: ConfirmedChange): void {
    this.recent.add(change, this.changeName(appointment), this.changeName({ ...appointment, rid: change.rid }));
    this.recent.noteChange();
  }

  /** Puts what the practice has confirmed into a late answer: it refuses requests with an appointment's old `rid`. */
  private withChange(appointment: AppointmentDto): AppointmentDto {
    const { rid: parentId, version: parentVersion = null } = appointment;
    const { rid = parentId, isCheckedIn } = this.changeOf(appointment);
    return {
      ...appointment,
      ...(rid !== parentId && { rid, parentId, parentVersion, recurrencePattern: null }),
      ...(isCheckedIn && { hasPatientCheckedIn: true }),
    };
  }

  private changeOf(appointment: AppointmentRecord): Partial<ConfirmedChange> {
    return this.recent.of(this.changeName(appointment));
  }

  /** An appointment that was canceled or moved since has another name, and is shown as listed. */
  private changeName(appointment: AppointmentRecord): string {
    return String([appointmentName(appointment), appointment.rid]);
  }

  private fetchAppointments(patientUid: string): Observable<AppointmentRecord[]> {
    const start = startOfEarliestToday();
    const end = addMonths(startOfToday(), 6);
    const fromCache = () =>
      this.cachedAppointments
        .v1SchedulerCacheAppointmentsPatientPortalPatientUidGet(
          patientUid,
          DateFormats.schedulerCache(start),
          DateFormats.schedulerCache(end),
          this.maxLengthForAppointments,
        )
        .pipe(
          map(({ upcomingAppointments, previousAppointments }) => [
            ...(upcomingAppointments ?? []),
            ...(previousAppointments ?? []),
          ]),
        );
    const fromPortal = () =>
      this.api
        .v1PatientsPatientUidAppointmentsGet(
          patientUid,
          this.maxLengthForAppointments,
          DateFormats.patientPortal(start),
          DateFormats.patientPortal(end),
        )
        .pipe(map(({ items }) => items ?? []));
    return this.fromEither(fromCache, fromPortal);
  }

  private fetchSlots(patientUid: string, search: SlotSearch): Observable<AvailableSlotDto[]> {
    const { providerUids, facilityUids } = search;
    const appointmentTypeRid = Number(search.appointmentTypeId);
    const startDate = DateFormats.patientPortal(search.startDate);
    const endDate = DateFormats.patientPortal(search.endDate);
    const days = Object.values(DayOfWeek);
    LocalTimeZone.follow(); // the app may have started just now, after a flight
    const { localTimeZone } = LocalTimeZone;
    const fromCache = () =>
      this.cachedAvailability
        .v1SchedulerCacheAvailabilityPatientPortalPatientUidPost(patientUid, {
          appointmentTypeRid,
          providerUids,
          facilityUids,
          startDate,
          endDate,
          daysOfTheWeek: days,
          maxResults: this.maxNumberOfAppointmentSlots,
          localTimeZone,
        })
        .pipe(map(({ availableTimeBlocks }) => availableTimeBlocks ?? []));
    const fromPortal = () =>
      this.api
        .v1PatientsPatientUidAvailableSlotsGet(
          patientUid,
          appointmentTypeRid,
          providerUids,
          facilityUids,
          startDate,
          endDate,
          days,
          this.maxNumberOfAppointmentSlots,
          localTimeZone,
        )
        .pipe(map(({ items }) => items ?? []));
    return this.fromEither(fromCache, fromPortal);
  }

  private fromEither<T>(fromCache: () => Observable<T>, fromPortal: () => Observable<T>): Observable<T> {
    const isCacheOn$ = this.schedulerCacheFlag.isSchedulerCacheEnabled();
    return isCacheOn$.pipe(switchMap((isOn) => (isOn ? fromCache() : fromPortal())));
  }
}

function toAppointment(record: AppointmentRecord): AppointmentDto {
  const [startUtc, endUtc] = [asUtc(record.startUtc), asUtc(record.endUtc)];
  return {
    ...record,
    startUtc,
    endUtc,
    appointmentCustomId: crypto.randomUUID(),
    countdown: countDays(startUtc, endUtc),
    isFreeAvailability: record.availability === 'Free',
  };
}

/**
 * Today's date where clocks are furthest behind, twelve hours from UTC: the practice may be there. An earlier start
 * would fill the list, which has a limit, with past appointments.
 */
function startOfEarliestToday(): Date {
  const now = new Date();
  return startOfDay(subMinutes(now, 12 * 60 - now.getTimezoneOffset()));
}

/** Days until the start. An appointment that lasts past midnight still counts as today's. */
function countDays(startUtc: string, endUtc: string): number {
  const days = differenceInCalendarDays(readDate(startUtc), new Date());
  return isAfter(endUtc, new Date()) ? Math.max(days, 0) : days;
}

/** Drops the time zone: free times are meant as the practice's clock shows them. */
function withoutZone(time: string): string {
  return time.replace(/(\.\d+)?(Z|[+-]\d\d:\d\d)?$/, '');
}
