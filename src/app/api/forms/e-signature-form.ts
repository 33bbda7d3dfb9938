export const FormStatus = {
  Pending: 'Pending',
  Completed: 'Completed',
  Cancelled: 'Cancelled',
} as const;
export type FormStatus = (typeof FormStatus)[keyof typeof FormStatus];

export const SignerStatus = {
  Pending: 'Pending',
  Completed: 'Completed',
} as const;
export type SignerStatus = (typeof SignerStatus)[keyof typeof SignerStatus];

export const FormComponentType = {
  Text: 'Text',
  Signature: 'Signature',
  SignatureDate: 'SignatureDate',
  Initial: 'Initial',
  InitialDate: 'InitialDate',
} as const;
export type FormComponentType = (typeof FormComponentType)[keyof typeof FormComponentType];

export interface ESignatureForm {
  id: string;
  status: FormStatus;
  signers: ESignatureSigner[] | null;
  template: {
    /** "TreatmentPlanStatement" marks a treatment plan. */
    refName: string;
    documents: { components: FormTemplateComponent[] | null }[] | null;
  };
}

export interface FormTemplateComponent {
  componentKey?: string;
  type: FormComponentType;
}

/** Somebody who signs a form, known by the first of the five person ids that is set. */
export interface ESignatureSigner {
  id: string;
  /** The signer at 0 fills in the form. */
  order: number;
  status: SignerStatus;
  guarantorId?: string | null;
  guardianId?: string | null;
  providerId?: string | null;
  relatedPersonId?: string | null;
  patientUid?: string | null;
  /** The first holds the current answers. */
  signerResponses?: SignerResponse[] | null;
  signerSignatures?: SignerSignature[] | null;
}

export interface SignerResponse {
  /** Absent until the answers are stored. */
  id?: string | undefined;
  responseValues: {
    /** The signer's id, spelt as the service reads it. */
    singerId?: string;
    components: ComponentAnswer[] | null;
  };
}

export interface ComponentAnswer {
  componentKey: string;
  componentValue: unknown;
}

export interface SignerSignature {
  id: string;
  signerId: string;
  componentKey: string;
}
