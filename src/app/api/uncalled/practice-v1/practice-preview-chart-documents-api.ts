import { Injectable } from '@angular/core';
import { body, clientId, noAccept } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticePreviewChartDocumentsApi extends PracticeV1Client {
  readonly v1PreviewChartDocumentsPreviewPost = this.operation('POST /v1/preview-chart-documents/preview', noAccept(), body(), clientId);
}
