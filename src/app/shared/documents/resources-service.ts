/*
 * Lists and downloads a patient's documents through the portal API, and brings document content
 * onto the phone: it is written to a file in the folder of opened documents and then handed to the
 * file opener. Both ways of opening meet in storeAndOpen: fetchAndOpen calls it once a fetch has
 * answered, and a caller that already holds the content can call it directly. After writing, the
 * stored session tokens decide whether the file is opened or the opened documents are deleted.
 */
import type { HttpResponse } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { defer, type Observable, switchMap, takeUntil } from 'rxjs';
import type { PortalDocumentDto } from '../../api/portal/document';
import type { PagedResult } from '../../api/portal/paged-result';
import { PortalDocumentsApi } from '../../api/portal/portal-documents-api';
import { Overlays } from '../../base/feedback/overlays';
import { withLoader } from '../../base/feedback/with-loader';
import { deleteOpenedDocuments, documentFolder } from '../../base/native/opened-documents';
import { SessionTokens } from '../../core/session/session-tokens';
import { UserContextService } from '../../core/session/user-context-service';
import { slowFileCanceled } from '../files/slow-file-canceled';
import { toDocumentMimeType, withEnding } from './document-mime-type';
import { FileOpenerService } from './file-opener-service';
import { type FileOptions, FileWriterService } from './file-writer-service';
import { PortalFileClient } from './portal-file-client';
import { safeFileName } from './safe-file-name';

/** After this time the patient is asked whether to keep waiting. */
const timeoutMs = 10_000;

export interface FetchedDocument {
  /** Text is base 64. */
  readonly content: Blob | string;
  readonly name: string;
  readonly type: string;
}

/** The practice's documents for the patient, and how the phone opens documents. */
@Injectable({ providedIn: 'root' })
export class ResourcesService {
  private readonly documents = inject(PortalDocumentsApi);
  private readonly files = inject(PortalFileClient);
  private readonly writer = inject(FileWriterService);
  private readonly opener = inject(FileOpenerService);
  private readonly tokens = inject(SessionTokens);
  private readonly userContext = inject(UserContextService);
  private readonly overlays = inject(Overlays);

  getPortalForms(pageNumber: number, pageSize: number): Observable<PagedResult<PortalDocumentDto>> {
    return this.userContext.forPatient((patientUid) =>
      this.documents.v1PatientsPatientUidDocumentsGet(patientUid, pageNumber, pageSize),
    );
  }

  getDocumentBlob(documentId: string | number): Observable<HttpResponse<Blob>> {
    return this.userContext.forPatient((patientUid) => this.downloadDocument(patientUid, documentId));
  }

  downloadDocument(patientUid: string, documentId: string | number): Observable<HttpResponse<Blob>> {
    return this.files.get(['v1', 'patients', patientUid, 'documents', String(documentId)]);
  }

  /** Opens a document once it is fetched, unless the patient has stopped waiting. */
  fetchAndOpen(document$: Observable<FetchedDocument>): Observable<string> {
    // The order matters: takeUntil stands before switchMap, so canceling ends only the wait for
    // the fetch. Once the document has arrived, storing and opening run to their end.
    return document$.pipe(
      takeUntil(slowFileCanceled(this.overlays, timeoutMs, 'Downloading...')),
      switchMap(({ content, name, type }) =>
        defer(() => this.storeAndOpen(content, name, type)).pipe(withLoader('Downloading...')),
      ),
    );
  }

  /** Opens a document in the phone's own viewer and returns its address. Text content is base 64. */
  async storeAndOpen(content: Blob | string, name: string, mimeType: string): Promise<string> {
    const { directory } = documentFolder;
    const fileName = withEnding(name, mimeType);
    // Text and Blob need different writers, but both ways build the same path with prependFolder
    // and pass the same directory.
    const uri = await (typeof content === 'string'
      ? this.storeDocument(content, fileName, directory)
      : this.storeDocumentWithBlob(content, fileName, directory));
    if (this.tokens.areStored()) await this.opener.openFile(uri, toDocumentMimeType(mimeType));
    else deleteOpenedDocuments(); // the session has ended while the phone was writing
    // Returned in both cases, so an address alone doesn't tell the caller that the viewer was
    // opened.
    return uri;
  }

  storeDocument(base64Data: string, fileName: string, directory: FileOptions['directory']): Promise<string> {
    return this.writer.writeFile(base64Data, { path: this.prependFolder(fileName), directory }, true);
  }

  storeDocumentWithBlob(blob: Blob, fileName: string, directory: FileOptions['directory']): Promise<string> {
    return this.writer.writeFileWithBlob(blob, { path: this.prependFolder(fileName), directory }, true);
  }

  prependFolder(fileName: string): string {
    // Only the name is cleaned, not the folder. "a/b.pdf" becomes "a_b.pdf" and ".." becomes "_",
    // so the result stays directly inside the folder.
    return `${documentFolder.path}/${safeFileName(fileName)}`;
  }
}
