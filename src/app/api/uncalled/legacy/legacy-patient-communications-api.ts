import { Injectable } from '@angular/core';
import { apiVersion, body, json, path, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyPatientCommunicationsApi extends LegacyClient {
  readonly patientCommunicationsGetAppointmentReminderRule = this.operation('GET /api/patient-communications/reminder-rules/appointment-reminder', json(), apiVersion);
  readonly patientCommunicationsGetBalanceOverdueReminderRule = this.operation('GET /api/patient-communications/reminder-rules/balance-overdue-reminder', json(), apiVersion);
  readonly patientCommunicationsGetBroadcastMessageTemplates = this.operation('GET /api/patient-communications/broadcast-message-templates', json(), apiVersion);
  readonly patientCommunicationsGetCreditCardExpirationReminderRule = this.operation('GET /api/patient-communications/reminder-rules/credit-card-expiration-reminder', json(), apiVersion);
  readonly patientCommunicationsGetFinalAppointmentReminderRule = this.operation('GET /api/patient-communications/reminder-rules/final-appointment-reminder', json(), apiVersion);
  readonly patientCommunicationsGetGroupTherapyReminderRule = this.operation('GET /api/patient-communications/reminder-rules/group-therapy-reminder', json(), apiVersion);
  readonly patientCommunicationsGetInsuranceExpirationReminderRule = this.operation('GET /api/patient-communications/reminder-rules/insurance-expiration-reminder', json(), apiVersion);
  readonly patientCommunicationsGetNewProspectivePatientMessageReminderRule = this.operation('GET /api/patient-communications/reminder-rules/new-prospective-patient-message-reminder', json(), apiVersion);
  readonly patientCommunicationsGetNoShowFollowUpReminderRule = this.operation('GET /api/patient-communications/reminder-rules/no-show-follow-up-reminder', json(), apiVersion);
  readonly patientCommunicationsGetPortalOnboardingReminderRule = this.operation('GET /api/patient-communications/reminder-rules/portal-onboarding-reminder', json(), apiVersion);
  readonly patientCommunicationsGetReminderRuleHistory = this.operation('GET /api/patient-communications/reminder-rules/{id}/history', json(), path('id'), apiVersion);
  readonly patientCommunicationsGetReminderRules = this.operation('GET /api/patient-communications/reminder-rules', json(), apiVersion);
  readonly patientCommunicationsGetTelehealthReminderRule = this.operation('GET /api/patient-communications/reminder-rules/telehealth-reminder', json(), apiVersion);
  readonly patientCommunicationsSaveAllActivePatientMessageBroadcast = this.operation('PUT /api/patient-communications/patient-message-broadcast/all-active-patients', json(), required(body('data')), apiVersion);
  readonly patientCommunicationsSaveAllScheduledPatientsMessageBroadcast = this.operation('PUT /api/patient-communications/patient-message-broadcast/all-scheduled-patients', json(), required(body('data')), apiVersion);
  readonly patientCommunicationsSaveAppointmentReminderRule = this.operation('PUT /api/patient-communications/reminder-rules/appointment-reminder', json(), required(body('data')), apiVersion);
  readonly patientCommunicationsSaveBalanceOverdueReminderRule = this.operation('PUT /api/patient-communications/reminder-rules/balance-overdue-reminder', json(), required(body('data')), apiVersion);
  readonly patientCommunicationsSaveBroadcastMessageTemplate = this.operation('PUT /api/patient-communications/broadcast-message-templates', json(), required(body('data')), apiVersion);
  readonly patientCommunicationsSaveCreditCardExpirationReminderRule = this.operation('PUT /api/patient-communications/reminder-rules/credit-card-expiration-reminder', json(), required(body('data')), apiVersion);
  readonly patientCommunicationsSaveFacilitySelectorMessageBroadcast = this.operation('PUT /api/patient-communications/patient-message-broadcast/facility-selector', json(), required(body('data')), apiVersion);
  readonly patientCommunicationsSaveFinalAppointmentReminderRule = this.operation('PUT /api/patient-communications/reminder-rules/final-appointment-reminder', json(), required(body('data')), apiVersion);
  readonly patientCommunicationsSaveGroupTherapyReminderRule = this.operation('PUT /api/patient-communications/reminder-rules/group-therapy-reminder', json(), required(body('data')), apiVersion);
  readonly patientCommunicationsSaveInsuranceExpirationReminderRule = this.operation('PUT /api/patient-communications/reminder-rules/insurance-expiration-reminder', json(), required(body('data')), apiVersion);
  readonly patientCommunicationsSaveNewProspectivePatientMessageReminderRule = this.operation('PUT /api/patient-communications/reminder-rules/new-prospective-patient-message-reminder', json(), required(body('data')), apiVersion);
  readonly patientCommunicationsSaveNoShowFollowUpReminderRule = this.operation('PUT /api/patient-communications/reminder-rules/no-show-follow-up-reminder', json(), required(body('data')), apiVersion);
  readonly patientCommunicationsSavePortalOnboardingReminderRule = this.operation('PUT /api/patient-communications/reminder-rules/portal-onboarding-reminder', json(), required(body('data')), apiVersion);
  readonly patientCommunicationsSaveProviderAvailabilityPatientMessageBroadcast = this.operation('PUT /api/patient-communications/patient-message-broadcast/provider-availability', json(), required(body('data')), apiVersion);
  readonly patientCommunicationsSaveSelectPatientsPatientMessageBroadcast = this.operation('PUT /api/patient-communications/patient-message-broadcast/select-patients', json(), required(body('data')), apiVersion);
  readonly patientCommunicationsSaveSelectProspectivePatientsMessageBroadcast = this.operation('PUT /api/patient-communications/patient-message-broadcast/select-prospective-patients', json(), required(body('data')), apiVersion);
  readonly patientCommunicationsSaveTelehealthReminderRule = this.operation('PUT /api/patient-communications/reminder-rules/telehealth-reminder', json(), required(body('data')), apiVersion);
}
