/*
 * Walks through a questionnaire, one endpoint for each kind of step. Starting takes a body and no
 * session id; answering, jumping, going back, reviewing and submitting take the id in the path.
 * Every operation uses `noAccept`, so none declares a typed answer.
 */
import { Injectable } from '@angular/core';
import { body, noAccept, path } from '../../../base/api/rest-client';
import { FormsClient } from '../../forms/forms-client';

@Injectable({ providedIn: 'root' })
export class FormQuestionnaireApi extends FormsClient {
  readonly v1QuestionnaireDownloadCsvSessionIdGet = this.operation('GET /v1/questionnaire/downloadCsv/{sessionId}', noAccept(), path('sessionId'));
  readonly v1QuestionnaireJumpToSessionIdPost = this.operation('POST /v1/questionnaire/jumpTo/{sessionId}', noAccept(), path('sessionId'), body());
  /**
   * Keyed by questionnaire type, so it can be called without a session.
   */
  readonly v1QuestionnaireMetadataQuestionnaireTypeGet = this.operation('GET /v1/questionnaire/metadata/{questionnaireType}', noAccept(), path('questionnaireType'));
  /**
   * Unlike `jumpTo`, it takes no body: the session id is the only input.
   */
  readonly v1QuestionnairePreviousSessionIdPost = this.operation('POST /v1/questionnaire/previous/{sessionId}', noAccept(), path('sessionId'));
  readonly v1QuestionnaireReviewAllSessionIdGet = this.operation('GET /v1/questionnaire/reviewAll/{sessionId}', noAccept(), path('sessionId'));
  readonly v1QuestionnaireSessionSessionIdGet = this.operation('GET /v1/questionnaire/session/{sessionId}', noAccept(), path('sessionId'));
  readonly v1QuestionnaireStartPost = this.operation('POST /v1/questionnaire/start', noAccept(), body());
  readonly v1QuestionnaireSubmitAnswerSessionIdPost = this.operation('POST /v1/questionnaire/submitAnswer/{sessionId}', noAccept(), path('sessionId'), body());
  /**
   * Carries no answers, which have their own route in `submitAnswer`.
   */
  readonly v1QuestionnaireSubmitSessionIdPost = this.operation('POST /v1/questionnaire/submit/{sessionId}', noAccept(), path('sessionId'));
}
