/*
 * Declares the operations on clinical notes: lookup, context, generation, prompts and
 * transcription. Notes are found by `appointmentUid` and then addressed by `id`. Actions that
 * change a note use `noAccept()`, so their effect is seen through the reads.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path, query } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeClinicalNotesApi extends PracticeV1Client {
  readonly v1ClinicalNotesGet = this.operation('GET /v1/clinical-notes', json(), query('appointmentUid'), clientId);
  /**
   * Targets the `content` beneath a note, not the note's own URL.
   */
  readonly v1ClinicalNotesIdContentDelete = this.operation('DELETE /v1/clinical-notes/{id}/content', noAccept(), path('id'), clientId);
  readonly v1ClinicalNotesIdContextGet = this.operation('GET /v1/clinical-notes/{id}/context', json(), path('id'), clientId);
  readonly v1ClinicalNotesIdContextPut = this.operation('PUT /v1/clinical-notes/{id}/context', noAccept(), path('id'), body(), clientId);
  /**
   * Takes a body, unlike `reset` and the transcription retry, which need just the `id`.
   */
  readonly v1ClinicalNotesIdGeneratePost = this.operation('POST /v1/clinical-notes/{id}/generate', noAccept(), path('id'), body(), clientId);
  readonly v1ClinicalNotesIdGet = this.operation('GET /v1/clinical-notes/{id}', json(), path('id'), clientId);
  /**
   * `promptId` is listed before `id`, the reverse of their order in the URL.
   */
  readonly v1ClinicalNotesIdPromptsPromptIdGet = this.operation('GET /v1/clinical-notes/{id}/prompts/{promptId}', json(), path('promptId'), path('id'), clientId);
  readonly v1ClinicalNotesIdResetPut = this.operation('PUT /v1/clinical-notes/{id}/reset', noAccept(), path('id'), clientId);
  readonly v1ClinicalNotesIdTranscriptionGet = this.operation('GET /v1/clinical-notes/{id}/transcription', json(), path('id'), clientId);
  readonly v1ClinicalNotesIdTranscriptionRetryPut = this.operation('PUT /v1/clinical-notes/{id}/transcription/retry', noAccept(), path('id'), clientId);
}
