import { Injectable } from '@angular/core';
import { body, json, noAccept, path, query, required, type Value } from '../../base/api/rest-client';
import type { AppointmentDto, AppointmentRecord, CheckInResultDto, PatientResponsibilityDto } from './appointment';
import type { AppointmentRequestDto, AppointmentTypeDto, AssignedProviderDto, AvailableSlotDto, DayOfWeek, ProviderFacilityDto } from './appointment-request';
import type { ItemList } from './paged-result';
import { PortalClient } from './portal-client';

@Injectable({ providedIn: 'root' })
export class PortalAppointmentsApi extends PortalClient {
  readonly v1PatientsPatientUidAppointmentRequestsAppointmentRequestRidGet = this.operation('GET /v1/patients/{patientUid}/appointment-requests/{appointmentRequestRid}', json(), path('appointmentRequestRid'), path('patientUid'));
  readonly v1PatientsPatientUidAppointmentRequestsPost = this.operation('POST /v1/patients/{patientUid}/appointment-requests', noAccept(), required(body<AppointmentRequestDto>()), path('patientUid'));
  readonly v1PatientsPatientUidAppointmentTypesGet = this.operation('GET /v1/patients/{patientUid}/appointment-types', json<ItemList<AppointmentTypeDto>>(), path('patientUid'));
  readonly v1PatientsPatientUidAppointmentsAppointmentRidCheckInPut = this.operation('PUT /v1/patients/{patientUid}/appointments/{appointmentRid}/check-in', json<CheckInResultDto>(), required(body<AppointmentDto>()), path('patientUid'), path('appointmentRid'));
  readonly v1PatientsPatientUidAppointmentsGet = this.operation('GET /v1/patients/{patientUid}/appointments', json<ItemList<AppointmentRecord>>(), path('patientUid'), query<number>('NumberOfAppointments'), query<string>('StartDate'), query<string>('EndDate'), query<boolean>('OrderByDescending'));
  readonly v1PatientsPatientUidAppointmentsPatientResponsibilityGet = this.operation(
    'GET /v1/patients/{patientUid}/appointments/patient-responsibility',
    json<PatientResponsibilityDto>(),
    path('patientUid'),
    query('DocumentationStatus'),
    query('Copay'),
    query('CoinsurancePercentage'),
    query('DocumentRid'),
    query('IsMobileNotesDocument'),
    query<Value[]>('DocumentParticipants'),
    query('PaymentAccepted'),
    query('UserRidOwningAppointment'),
    query<Value[]>('Exceptions'),
    query('ExceptionDate'),
    query('ParentId'),
    query('ParentVersion'),
    query('DiagnosesCodes'),
    query('DocumentXNotesSectionInstanceSetRid'),
    query('IsTelehealthService'),
    query('GroupDocumentUid'),
    query('IsAppointmentRequest'),
    query('AppointmentRequestId'),
    query('IsDeleted'),
    query('StartDateTimeZone'),
    query('EndDateTimeZone'),
    query('RecurrencePattern'),
    query('Bypassed'),
    query('Rid'),
    query('FacilityUid'),
    query('ProviderUid'),
    query('Start'),
    query('End'),
    query('Version'),
    query('HasPatientCheckedIn'),
    query('Name'),
    query('Note'),
    query('BillingComment'),
    query('Importance'),
    query('Category'),
    query('TransactionCodeUid'),
    query('Fee'),
    query('Units'),
    query('ServiceUnits'),
    query('Modifier1'),
    query('Modifier2'),
    query('Modifier3'),
    query('Modifier4'),
    query('Recorded'),
    query('Discount'),
    query('ChargeNote'),
    query('DiscountNote'),
    query<Value[]>('AddOnCharges'),
    query('IsConditionRelatedToEmployment'),
    query('IsConditionRelatedAutoAccident'),
    query('IsConditionRelatedOtherAccident'),
    query('AutoAccidentState'),
    query('SymptomOnsetDate'),
    query('OnsetDateQualifier'),
    query('OtherDate'),
    query('OtherDateQualifier'),
    query('UnableToWorkFromDate'),
    query('UnableToWorkToDate'),
    query('ReferringProviderUid'),
    query('HospitalizationFromDate'),
    query('HospitalizationToDate'),
    query('SupervisorUid'),
    query('GroupId'),
    query('Uid'),
    query('HealthcareServiceProgramId'),
    query('PlaceOfServiceUid'),
    query('NationalDrugCode'),
    query('NationalDrugCodeQuantityType'),
    query('NationalDrugCodeQuantity'),
    query('FrequencyType'),
    query('AdmissionSource'),
    query('AdmissionType'),
    query('DischargeStatus'),
    query('ClaimRemarks'),
    query('AdditionalProperties'),
    query<Value[]>('AppointmentAdditionalProperties.OccurrenceSpans'),
    query<Value[]>('AppointmentAdditionalProperties.Occurrences'),
    query<Value[]>('AppointmentAdditionalProperties.Conditions'),
    query<Value[]>('AppointmentAdditionalProperties.ValueCodes'),
    query('AppointmentAdditionalProperties.OrderingProviderUid'),
    query('AppointmentAdditionalProperties.OrderingProviderType'),
    query('AppointmentAdditionalProperties.Version'),
  );
  readonly v1PatientsPatientUidAssignedProvidersGet = this.operation('GET /v1/patients/{patientUid}/assigned-providers', json<ItemList<AssignedProviderDto>>(), path('patientUid'));
  readonly v1PatientsPatientUidAvailableSlotsGet = this.operation(
    'GET /v1/patients/{patientUid}/available-slots',
    json<ItemList<AvailableSlotDto>>(),
    path('patientUid'),
    query<number>('AppointmentTypeRid'),
    query<string[]>('ProviderUids'),
    query<string[]>('FacilityUids'),
    query<string>('StartDate'),
    query<string>('EndDate'),
    query<DayOfWeek[]>('DaysOfWeek'),
    query<number>('MaxRows'),
    query<string>('TimeZoneId'),
  );
  readonly v1PatientsPatientUidFacilitiesGet = this.operation('GET /v1/patients/{patientUid}/facilities', json<unknown[]>([]), path('patientUid'));
  readonly v1PatientsPatientUidProviderFacilitiesGet = this.operation('GET /v1/patients/{patientUid}/provider-facilities', json<Record<string, ProviderFacilityDto[] | null>>({}), required(query<string[]>('providerUids')), path('patientUid'));
  readonly v1PatientsPatientUidProvidersGet = this.operation('GET /v1/patients/{patientUid}/providers', json<ItemList<unknown>>(), path('patientUid'));
}
