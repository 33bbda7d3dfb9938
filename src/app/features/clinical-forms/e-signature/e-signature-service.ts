import { inject, Injectable } from '@angular/core';
import { map, type Observable, switchMap, tap } from 'rxjs';
import type {
  ComponentAnswer,
  ESignatureForm,
  ESignatureSigner,
  FormStatus,
} from '../../../api/forms/e-signature-form';
import { FormFormsApi } from '../../../api/forms/form-forms-api';
import { FormRequestTemplatesApi } from '../../../api/forms/form-request-templates-api';
import { FormsService } from '../../../api/forms-v2/forms-service';
import { TaskQueueService } from '../../../core/requests/task-queue-service';
import { ESignatureFormService } from './e-signature-form-service';

/** What the form service returns for a form, by the requested content type. */
interface FormContents {
  'application/json': ESignatureForm;
  'application/pdf': Blob;
  'text/html': string;
}

type PersonId = string | null | undefined;

/** Begins, reads, fills in and signs forms of the form service. Answers are saved one after another. */
@Injectable({ providedIn: 'root' })
export class ESignatureService {
  private readonly forms = inject(FormsService);
  private readonly signing = inject(FormFormsApi);
  private readonly requests = inject(FormRequestTemplatesApi);
  /** @uncalled */
  private readonly currentForm = inject(ESignatureFormService);
  private readonly tasks = inject(TaskQueueService);

  /** Begins the form that the practice has asked for; gives its id. */
  initiateForm(requestId: string): Observable<string> {
    return this.requests.v1RequestTemplatesIdFormsPost(requestId);
  }

  /** @uncalled */
  getFormById(id: string, practiceUserId?: string, signerId?: string): Observable<ESignatureForm>;
  /** @uncalled */
  getFormById<T extends keyof FormContents>(
    id: string,
    practiceUserId: string | undefined,
    signerId: string | undefined,
    contentType: T,
  ): Observable<FormContents[T]>;
  /** @uncalled */
  getFormById(
    id: string,
    practiceUserId?: string,
    signerId?: string,
    contentType: keyof FormContents = 'application/json',
  ): Observable<unknown> {
    const read = {
      'application/json': this.forms.v2FormsIdGet,
      'application/pdf': this.forms.formsIdPdfGet,
      'text/html': this.forms.formsIdHtmlGet,
    }[contentType];
    return read(id, practiceUserId, signerId);
  }

  /** @uncalled */
  getSignerById(signerId: string, formId: string): Observable<ESignatureSigner | undefined> {
    return this.getFormById(formId).pipe(map(({ signers }) => signers?.find(({ id }) => id === signerId)));
  }

  /** @uncalled */
  getForms(
    patientUid: PersonId,
    providerId: PersonId,
    guarantorId: PersonId,
    guardianId: PersonId,
    relatedPersonId: PersonId,
    ...statuses: FormStatus[]
  ): Observable<ESignatureForm[]> {
    return this.forms.v2FormsGet(patientUid, providerId, guarantorId, guardianId, relatedPersonId, statuses);
  }

  /** @uncalled */
  getPatientForms(patientUid: string, ...statuses: FormStatus[]): Observable<ESignatureForm[]> {
    return this.getForms(patientUid, undefined, undefined, undefined, undefined, ...statuses);
  }

  /** Stores a signature. @uncalled */
  saveForm(formId: string, signerId: string, body: object): Observable<unknown> {
    return this.signing.v1FormsFormIdSignersSignerIdSignaturesPost(body, signerId, formId);
  }

  /** Gives the id under which the answers are stored. @uncalled */
  saveResponse(components: readonly ComponentAnswer[], formId: string, signerId: string): Observable<string> {
    const answers = components.map(({ componentKey, componentValue }) => ({ componentKey, componentValue }));
    return this.tasks.enqueue(() =>
      this.signing.v1FormsFormIdSignersSignerIdResponsesPost(
        {
          id: this.currentForm.signerResponseValue()?.id, // read only now: the save before this one may have set it
          responseValues: { singerId: signerId, components: answers },
        },
        signerId,
        formId,
      ),
    );
  }

  /** @uncalled */
  finalizeForm(
    formId: string,
    signerId: string,
    finalizeBody: object,
    components: readonly ComponentAnswer[],
  ): Observable<unknown> {
    return this.saveResponse(components, formId, signerId).pipe(
      tap((id) => {
        this.currentForm.signerResponseValue.update((response) => response && { ...response, id });
      }),
      switchMap(() => this.signing.v1FormsFormIdSignersSignerIdFinalizePut(signerId, formId, finalizeBody)),
    );
  }

  /** Starts the queue through which answers are saved. @uncalled */
  initialize(): void {
    this.tasks.initialize();
  }

  /** Stops the queue and drops its waiting tasks. @uncalled */
  cleanup(): void {
    this.tasks.cleanup();
  }
}
