/** An appointment as the services give it. */
export interface AppointmentRecord {
  /** Changes when the patient pays for a recurring appointment or checks in. */
  rid: number;
  /** By the practice's clock; `rid`, `start` and `end` tell the practice which occurrence is meant. */
  start: string;
  end: string;
  startUtc: string;
  endUtc: string;
  /** "Free" after a cancellation. */
  availability?: string | null;
  /** The provider's name. */
  provider?: string | null;
  providerUid?: string | null;
  facilityUid?: string | null;
  facilityName?: string | null;
  /** Only for group appointments. */
  groupId?: number | null;
  isTelehealthService?: boolean;
  hasPatientCheckedIn?: boolean;

  // Which occurrence of a recurring appointment it is:
  version?: number | null;
  parentId?: number | null;
  parentVersion?: number | null;
  exceptionDate?: string | null;

  // The practice's own data. The app sends it back unchanged at check-in, and to ask what the patient owes.
  uid?: string | null;
  documentationStatus?: string | null;
  copay?: number | null;
  coinsurancePercentage?: number | null;
  documentRid?: number | null;
  isMobileNotesDocument?: boolean | null;
  documentParticipants?: string[] | null;
  paymentAccepted?: boolean | null;
  userRidOwningAppointment?: number | null;
  exceptions?: string[] | null;
  diagnosesCodes?: string | null;
  documentXNotesSectionInstanceSetRid?: number | null;
  groupDocumentUid?: string | null;
  isAppointmentRequest?: boolean | null;
  appointmentRequestId?: number | null;
  isDeleted?: boolean | null;
  startDateTimeZone?: string | null;
  endDateTimeZone?: string | null;
  recurrencePattern?: string | null;
  bypassed?: boolean | null;
  name?: string | null;
  note?: string | null;
  billingComment?: string | null;
  importance?: string | null;
  category?: string | null;
  transactionCodeUid?: string | null;
  fee?: number | null;
  units?: number | null;
  serviceUnits?: number | null;
  modifier1?: string | null;
  modifier2?: string | null;
  modifier3?: string | null;
  modifier4?: string | null;
  recorded?: string | null;
  discount?: number | null;
  chargeNote?: string | null;
  discountNote?: string | null;
  addOnCharges?: string[] | null;
  isConditionRelatedToEmployment?: boolean | null;
  isConditionRelatedAutoAccident?: boolean | null;
  isConditionRelatedOtherAccident?: boolean | null;
  autoAccidentState?: string | null;
  symptomOnsetDate?: string | null;
  onsetDateQualifier?: string | null;
  otherDate?: string | null;
  otherDateQualifier?: string | null;
  unableToWorkFromDate?: string | null;
  unableToWorkToDate?: string | null;
  referringProviderUid?: string | null;
  hospitalizationFromDate?: string | null;
  hospitalizationToDate?: string | null;
  supervisorUid?: string | null;
  healthcareServiceProgramId?: number | null;
  placeOfServiceUid?: string | null;
}

/** An appointment as the app holds it. */
export interface AppointmentDto extends AppointmentRecord {
  // Added by the app, and sent along with a check-in and a payment:
  /** The appointment's id in addresses, until the list is loaded again. */
  appointmentCustomId: string;
  /** Days from today, in the phone's own time: 0 today, negative for the past. */
  countdown: number;
  isFreeAvailability: boolean;
  /** What the patient owes for it, in US dollars. */
  patientResponsibility?: number;
  patientUid?: string;
}

export interface PatientResponsibilityDto {
  /** In US dollars. The service misspells the name. */
  patientResponsbility?: number | null;
}

export interface CheckInResultDto {
  /** The appointment's `rid` from now on. */
  key: number;
}
