export const ClinicalFormType = { All: 'All' } as const;
export type ClinicalFormType = (typeof ClinicalFormType)[keyof typeof ClinicalFormType];

export const ESignatureStatus = { Requested: 'Requested', Signed: 'Signed' } as const;
export type ESignatureStatus = (typeof ESignatureStatus)[keyof typeof ESignatureStatus];

export const MeasureFormStatus = { Assigned: 'Assigned', PatientCompleted: 'PatientCompleted' } as const;
export type MeasureFormStatus = (typeof MeasureFormStatus)[keyof typeof MeasureFormStatus];

export const TreatmentPlanStatus = { Pending: 'Pending', Active: 'Active', Closed: 'Closed' } as const;
export type TreatmentPlanStatus = (typeof TreatmentPlanStatus)[keyof typeof TreatmentPlanStatus];

/** A form that the practice asks for. Which of the ids it has tells its kind. */
export interface ClinicalFormItem {
  title: string;
  dueDate?: string | null;
  completedDate?: string | null;
  /** The file of the completed form. */
  documentId?: number | null;

  /** The practice's request for a signature. */
  tarnelESignatureRequestId?: string | null;
  /** The form begun for that request. */
  tarnelESignatureFormId?: string | null;
  eSignatureStatus?: ESignatureStatus | null;

  measureFormId?: string | null;
  measureFormStatus?: MeasureFormStatus | null;

  treatmentPlanFormId?: string | null;
  treatmentPlanStatus?: TreatmentPlanStatus | null;

  // Added by the app:
  description?: string;
  isPastDue?: boolean;
  isSigned?: boolean;
  /** Not a form, but a document that the practice shares. */
  isSharedDocument?: boolean;
}
