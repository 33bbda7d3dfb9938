/*
 * Describes the calls about who takes part in a mailbox's messages: its contacts, its summary and
 * whether threads may be started from it. All of them need the mailbox id in the address.
 */
import { Injectable } from '@angular/core';
import { body, json, noAccept, path, query } from '../../base/api/rest-client';
import type { MessageParticipant } from './participant';
import { SecureMessagingClient } from './secure-messaging-client';

@Injectable({ providedIn: 'root' })
export class SecureMessagingParticipantsApi extends SecureMessagingClient {
  readonly v1SecureMessagingMailboxesMailboxIdCanInitiateGet = this.operation('GET /v1/secure-messaging/mailboxes/{mailboxId}/can-initiate', json(), path('mailboxId'));
  /**
   * The new value goes in the query; there is no body.
   */
  readonly v1SecureMessagingMailboxesMailboxIdCanInitiatePut = this.operation('PUT /v1/secure-messaging/mailboxes/{mailboxId}/can-initiate', noAccept(), path('mailboxId'), query('canInitiate'));
  /**
   * Gives the contacts as participants, the same type that opens a thread in
   * `SecureMessagingThreadsApi`.
   */
  readonly v1SecureMessagingMailboxesMailboxIdContactsGet = this.operation('GET /v1/secure-messaging/mailboxes/{mailboxId}/contacts', json<MessageParticipant[]>([]), path('mailboxId'));
  readonly v1SecureMessagingMailboxesMailboxIdContactsPut = this.operation('PUT /v1/secure-messaging/mailboxes/{mailboxId}/contacts', noAccept(), path('mailboxId'), body());
  readonly v1SecureMessagingMailboxesMailboxIdSummaryGet = this.operation('GET /v1/secure-messaging/mailboxes/{mailboxId}/summary', json(), path('mailboxId'));
}
