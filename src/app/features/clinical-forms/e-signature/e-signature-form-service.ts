/*
 * Holds the open e-signature form in signals: the form, its components joined with the signer's
 * answers, and that signer's response. `initialize` finds the signer by a person's id, merges the
 * answers into the template and passes the signer on to the signer service. The computed flags
 * follow from both services' signals. As a root singleton it keeps a form until the next one is
 * opened or `clear` is called.
 */
import { computed, inject, Injectable, signal } from '@angular/core';
import { Subject } from 'rxjs';
import {
  type ESignatureForm,
  type ESignatureSigner,
  FormComponentType,
  FormStatus,
  type FormTemplateComponent,
  type SignerResponse,
} from '../../../api/forms/e-signature-form';
import { emptyGuid } from '../../../base/helpers/guid';
import { ESignatureSignerService } from './e-signature-signer-service';

type FilledComponent = FormTemplateComponent & { readonly componentValue?: unknown };

/** The form that is being filled in, with its answers and what its signer may do. @uncalled */
@Injectable({ providedIn: 'root' })
export class ESignatureFormService {
  private readonly signers = inject(ESignatureSignerService);

  readonly form = signal<ESignatureForm | undefined>(undefined);
  /** The components of all documents of the form, with the signer's answers. */
  readonly template = signal<readonly FilledComponent[]>([]);
  /**
   * Undefined if the person isn't a signer of the form; a signer without a response gets an empty
   * one.
   */
  readonly signerResponseValue = signal<SignerResponse | undefined>(undefined);

  readonly isViewOnly = computed(() => this.signers.isCompleted() || this.isDownloadable());
  readonly isCancelled = computed(() => this.form()?.status === FormStatus.Cancelled);
  /**
   * Also false without a signer, since undefined isn't 0.
   */
  readonly isCanFillForm = computed(() => this.signers.signer()?.order === 0);
  readonly isDownloadable = computed(() => this.form()?.status === FormStatus.Completed);
  readonly isTreatmentPlanTemplate = computed(() => this.form()?.template.refName === 'TreatmentPlanStatement');

  readonly signatureTypes: readonly FormComponentType[] = [
    FormComponentType.Signature,
    FormComponentType.SignatureDate,
    FormComponentType.Initial,
    FormComponentType.InitialDate,
  ];

  /** Through these two, the page that shows the form reports what the patient selects and changes. */
  readonly componentElementSelected$ = new Subject<Element>();
  readonly onInputComponentChanged$ = new Subject<void>();

  initialize(practiceUserId: string, form?: ESignatureForm | null): void {
    // Without a form the call changes nothing, so one opened earlier stays in place.
    if (!form) return;
    const signer = form.signers?.find((one) => this.getPracticeUserId(one) === practiceUserId);
    const response = signer && (signer.signerResponses?.[0] ?? { responseValues: { components: [] } });
    // A `Map` made from undefined is empty, so a missing signer or null `components` means no
    // answers and no error.
    const answers = new Map(
      response?.responseValues.components?.map(({ componentKey, componentValue }) => [componentKey, componentValue]),
    );
    // Flattens the documents into one list in their order. The components are copied, so the
    // answers don't end up in the form that was passed in.
    const template = (form.template.documents ?? [])
      .flatMap(({ components }) => components ?? [])
      .map((component) => ({ ...component, componentValue: answers.get(component.componentKey ?? '') }));
    this.form.set(form);
    this.signerResponseValue.set(response);
    this.template.set(template);
    // Clearing matters when the person isn't a signer: the signer of the form before would
    // otherwise remain.
    if (signer) this.signers.initialize(this.withPlacesToSign(signer, template));
    else this.signers.clear();
  }

  clear(): void {
    this.form.set(undefined);
    this.template.set([]);
    this.signerResponseValue.set(undefined);
    this.signers.clear();
  }

  selectedComponentElement(element: Element): void {
    this.componentElementSelected$.next(element);
  }

  getPracticeUserId(signer: ESignatureSigner): string {
    const { guarantorId, guardianId, providerId, relatedPersonId, patientUid } = signer;
    // The first id that isn't empty wins. A signer with guardian `g` and patient `p` is known as
    // `g`, so `p` doesn't find that signer.
    return guarantorId || guardianId || providerId || relatedPersonId || patientUid || emptyGuid;
  }

  /** Adds a signature with an empty id for each place that isn't signed yet. */
  private withPlacesToSign(signer: ESignatureSigner, template: readonly FilledComponent[]): ESignatureSigner {
    // Works on a copy, so that opening the same form object twice doesn't add the empty signatures
    // twice.
    const signatures = [...(signer.signerSignatures ?? [])];
    for (const { componentKey, type } of template) {
      if (!componentKey || !this.signatureTypes.includes(type)) continue;
      // Keeps a signature that is already there, and gives a key that occurs in several components
      // just one entry.
      if (signatures.some((signature) => signature.componentKey === componentKey)) continue;
      signatures.push({ id: emptyGuid, signerId: signer.id, componentKey });
    }
    return { ...signer, signerSignatures: signatures };
  }
}
