/*
 * Fetches the patient's clinical forms and shared documents and turns them into items that a list
 * can show. Requests for lists go through the user context, which supplies the patient's uid.
 * Forms then pass through `parseClinicalForms`, which adds the description and the flags, while
 * `toItem` gives shared documents the same shape. The service also hands out document files and
 * triggers the feedback question, and it keeps no data between calls.
 */
import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { catchError, map, type Observable } from 'rxjs';
import {
  type ClinicalFormItem,
  ClinicalFormType,
  ESignatureStatus,
  MeasureFormStatus,
  TreatmentPlanStatus,
} from '../../api/portal/clinical-form';
import type { SharedDocument } from '../../api/portal/document';
import type { FilledPage, PagedResult } from '../../api/portal/paged-result';
import { PortalClinicalFormsApi } from '../../api/portal/portal-clinical-forms-api';
import { PortalSharedDocumentsApi } from '../../api/portal/portal-shared-documents-api';
import { PortalV2ClinicalFormsApi } from '../../api/portal-v2/portal-v2-clinical-forms-api';
import { NotFoundError } from '../../base/errors/errors';
import { formatDisplayDate } from '../../base/helpers/date-formats';
import { type DateValue, isBeforeToday } from '../../base/helpers/date-helpers';
import { UserContextService } from '../../core/session/user-context-service';
import { fileIn } from '../../shared/documents/portal-file-client';
import { ResourcesService } from '../../shared/documents/resources-service';
import { FeedbackAreaEnum, FeedbackTypeEnum } from '../feedback/feedback-constants';
import { FeedbackService } from '../feedback/feedback-service';

type FormPage = FilledPage<ClinicalFormItem>;

@Injectable({ providedIn: 'root' })
export class ClinicalFormService {
  private readonly forms = inject(PortalClinicalFormsApi);
  private readonly completedForms = inject(PortalV2ClinicalFormsApi);
  private readonly sharedDocuments = inject(PortalSharedDocumentsApi);
  private readonly resources = inject(ResourcesService);
  private readonly feedback = inject(FeedbackService);
  private readonly userContext = inject(UserContextService);
  private readonly translate = inject(TranslateService);

  getClinicalFormsNeedSignature(pageNumber: number, pageSize: number): Observable<FormPage> {
    return this.userContext
      .forPatient((patientUid) =>
        this.forms.v1PatientsPatientUidClinicalFormsSignatureNeededGet(
          patientUid,
          ClinicalFormType.All,
          pageNumber,
          pageSize,
        ),
      )
      .pipe(map((page) => this.parsePage(page)));
  }

  getClinicalForms(pageNumber: number, pageSize: number): Observable<FormPage> {
    return this.userContext
      .forPatient((patientUid) =>
        this.forms.v1PatientsPatientUidClinicalFormsGet(patientUid, ClinicalFormType.All, pageNumber, pageSize),
      )
      .pipe(map((page) => this.parsePage(page)));
  }

  /**
   * This answer is a plain array without page numbers, so it bypasses `parsePage`.
   */
  getCompletedForms(): Observable<ClinicalFormItem[]> {
    return this.userContext
      .forPatient((patientUid) => this.completedForms.v2PatientsPatientUidClinicalFormsGet(patientUid))
      .pipe(map((items) => this.parseClinicalForms(items)));
  }

  getSharedDocuments(): Observable<ClinicalFormItem[]> {
    return this.userContext
      .forPatient((patientUid) => this.sharedDocuments.v1PatientsPatientUidSharedDocumentsGet(patientUid))
      .pipe(map((documents) => documents.map(toItem)));
  }

  downloadDocument(documentId: number): Observable<Blob> {
    return this.resources.getDocumentBlob(documentId).pipe(
      map(fileIn),
      catchError((failure: unknown) => {
        // Only a missing document gets a sentence of its own. Other failures are thrown on as the
        // same object, so that callers can still tell them apart by class.
        throw failure instanceof NotFoundError ? new Error('The practice no longer has this document') : failure;
      }),
    );
  }

  /** Asks the patient how it went if `items` holds no form to fill in. */
  checkAndEmitFeedbackPrompt(items: readonly ClinicalFormItem[] = []): void {
    // One of the three ids is enough to count as work left; a null or empty id counts as none.
    const isLeft = (item: ClinicalFormItem) =>
      item.tarnelESignatureRequestId || item.measureFormId || item.treatmentPlanFormId;
    // For an empty list `some` is false, so the patient is asked.
    if (items.some(isLeft)) return;
    this.feedback
      .checkAndEmitFeedbackDisplay(FeedbackTypeEnum.PatientPortal, FeedbackAreaEnum.ClinicalForm)
      .subscribe();
  }

  /**
   * Copies each item and leaves the given ones untouched. The computed fields come after the
   * spread and so replace values of the same name. The default covers `undefined` but not null,
   * which is why `parsePage` replaces null before it calls this.
   */
  parseClinicalForms(items: readonly ClinicalFormItem[] = []): ClinicalFormItem[] {
    return items.map((item) => ({
      ...item,
      description: this.getDescription(item),
      isPastDue: isBeforeToday(item.dueDate),
      isSigned: isSigned(item),
    }));
  }

  /**
   * The completion date goes first: a form due December 1 and completed December 5 reads as
   * completed on December 5. Without either date the text is empty. A form due today is still due
   * and becomes past due tomorrow.
   */
  getDescription({ completedDate, dueDate }: ClinicalFormItem): string {
    const text = (key: string, date: DateValue) =>
      this.translate.instant(`clinicalForms.${key}`, { date: unbreakable(formatDisplayDate(date)) }) as string;
    if (completedDate) return text('COMPLETED_ON', completedDate);
    if (!dueDate) return '';
    return text(isBeforeToday(dueDate) ? 'PAST_DUE_ON' : 'DUE_ON', dueDate);
  }

  /**
   * Everything but the list stays as it was received. A null or absent list becomes an empty one,
   * so that users of the page can go through `items` without a check.
   */
  private parsePage(page: PagedResult<ClinicalFormItem>): FormPage {
    return { ...page, items: this.parseClinicalForms(page.items ?? []) };
  }
}

/**
 * A single match is enough, and an absent status matches nothing. A treatment plan counts as
 * signed while it is active and also once it is closed, but not while it is pending.
 */
function isSigned({ eSignatureStatus, measureFormStatus, treatmentPlanStatus }: ClinicalFormItem): boolean {
  return (
    eSignatureStatus === ESignatureStatus.Signed ||
    measureFormStatus === MeasureFormStatus.PatientCompleted ||
    treatmentPlanStatus === TreatmentPlanStatus.Active ||
    treatmentPlanStatus === TreatmentPlanStatus.Closed
  );
}

/**
 * Marked as signed because there is nothing to fill in. `documentId` is the id that
 * `downloadDocument` takes, and the description is the bare date without a word such as due or
 * completed.
 */
function toItem({ rid, documentName, documentDate }: SharedDocument): ClinicalFormItem {
  return {
    title: documentName,
    description: unbreakable(formatDisplayDate(documentDate)),
    documentId: rid,
    isSigned: true,
    isSharedDocument: true,
  };
}

/** Lines wrap beside a date, never inside it. */
const unbreakable = (date: string) => date.replaceAll(' ', '\u00a0');
