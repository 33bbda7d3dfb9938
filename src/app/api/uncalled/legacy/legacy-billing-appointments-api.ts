import { Injectable } from '@angular/core';
import { apiVersion, body, json, noAccept, path, query, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyBillingAppointmentsApi extends LegacyClient {
  readonly billingAppointmentsAcceptPaymentAppointment = this.operation('PATCH /api/billing-appointments/accept-payment', json(), required(body('request')), apiVersion);
  readonly billingAppointmentsGetCalculatedGroupAppointmentAttendanceBillingDetail = this.operation('GET /api/billing-appointments/appointments/{key}/group-appointment-attendance-view-billing/{patientUid}', json(), path('key'), path('patientUid'), required(query('newGroupAttendanceSettingId')), apiVersion);
  readonly billingAppointmentsGetFeeServiceChargeForProspect = this.operation('GET /api/billing-appointments/fee-service-charges/{prospectId}', json(), path('prospectId'), required(query('transactionCodeUid')), required(query('chargeDate')), required(query('providerUid')), required(query('supervisorUid')), apiVersion);
  readonly billingAppointmentsRecordAppointment = this.operation('PATCH /api/billing-appointments/record', json(), required(body('appointment')), apiVersion);
  readonly billingAppointmentsRecordGroupAttendance = this.operation('POST /api/billing-appointments/record-group-attendance', json(), required(body('groupAttendanceRecord')), apiVersion);
  readonly billingAppointmentsSaveGroupAppointmentAttendanceBillingDetail = this.operation('POST /api/billing-appointments/appointments/{key}/group-appointment-attendance-view-billing/{patientUid}', noAccept(), path('key'), path('patientUid'), required(body('attendanceDetail')), apiVersion);
}
