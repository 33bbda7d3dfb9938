/*
 * Declares the requests that list, create, read and change shared mailboxes, with JSON answers
 * throughout. Where a mailbox id belongs in the path it is required: null throws at the call,
 * before anything is sent.
 */
import { Injectable } from '@angular/core';
import { body, json, path } from '../../../base/api/rest-client';
import { SecureMessagingClient } from '../../secure-messaging/secure-messaging-client';

@Injectable({ providedIn: 'root' })
export class SecureMessagingSharedMailboxesApi extends SecureMessagingClient {
  readonly v1SecureMessagingSharedMailboxesAllGet = this.operation('GET /v1/secure-messaging/shared-mailboxes/all', json());
  readonly v1SecureMessagingSharedMailboxesCreatePost = this.operation('POST /v1/secure-messaging/shared-mailboxes/create', json(), body());
  readonly v1SecureMessagingSharedMailboxesMailboxIdGet = this.operation('GET /v1/secure-messaging/shared-mailboxes/{mailboxId}', json(), path('mailboxId'));
  readonly v1SecureMessagingSharedMailboxesMailboxIdHistoryGet = this.operation('GET /v1/secure-messaging/shared-mailboxes/{mailboxId}/history', json(), path('mailboxId'));
  /**
   * The mailbox id is the first argument, the body the second.
   */
  readonly v1SecureMessagingSharedMailboxesMailboxIdPut = this.operation('PUT /v1/secure-messaging/shared-mailboxes/{mailboxId}', json(), path('mailboxId'), body());
  /**
   * Has no path parameter, so the body alone says what to update.
   */
  readonly v1SecureMessagingSharedMailboxesUpdatePatientSharedMailboxContactsPut = this.operation('PUT /v1/secure-messaging/shared-mailboxes/update-patient-shared-mailbox-contacts', json(), body());
}
