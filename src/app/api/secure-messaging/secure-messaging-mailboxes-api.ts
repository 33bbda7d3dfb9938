/*
 * Describes the calls on mailboxes as a whole: listing them, searching one, and reading its
 * settings, tags, threads and version. The list comes first, since the other calls, bar the purge,
 * need a mailbox id in the address.
 */
import { Injectable } from '@angular/core';
import { body, json, noAccept, path } from '../../base/api/rest-client';
import type { Mailbox } from './participant';
import { SecureMessagingClient } from './secure-messaging-client';
import type { MailboxThreads } from './thread';

@Injectable({ providedIn: 'root' })
export class SecureMessagingMailboxesApi extends SecureMessagingClient {
  /**
   * Takes no parameters; `json` is also handed an empty list.
   */
  readonly v1SecureMessagingMailboxesGet = this.operation('GET /v1/secure-messaging/mailboxes', json<Mailbox[]>([]));
  /**
   * Neither the criteria nor the answer is typed, so the compiler checks neither.
   */
  readonly v1SecureMessagingMailboxesMailboxIdSearchPost = this.operation('POST /v1/secure-messaging/mailboxes/{mailboxId}/search', json(), path('mailboxId'), body());
  readonly v1SecureMessagingMailboxesMailboxIdSettingsGet = this.operation('GET /v1/secure-messaging/mailboxes/{mailboxId}/settings', json(), path('mailboxId'));
  readonly v1SecureMessagingMailboxesMailboxIdSettingsPost = this.operation('POST /v1/secure-messaging/mailboxes/{mailboxId}/settings', json(), path('mailboxId'), body());
  readonly v1SecureMessagingMailboxesMailboxIdTagsGet = this.operation('GET /v1/secure-messaging/mailboxes/{mailboxId}/tags', json(), path('mailboxId'));
  /**
   * Takes no page parameters, unlike the listing by folder in `SecureMessagingThreadsApi`.
   */
  readonly v1SecureMessagingMailboxesMailboxIdThreadsGet = this.operation('GET /v1/secure-messaging/mailboxes/{mailboxId}/threads', json<MailboxThreads>(), path('mailboxId'));
  readonly v1SecureMessagingMailboxesMailboxIdVersionGet = this.operation('GET /v1/secure-messaging/mailboxes/{mailboxId}/version', json(), path('mailboxId'));
  /**
   * Takes no mailbox id, so nothing in the call limits it to one mailbox.
   */
  readonly v1SecureMessagingMailboxesPurgeAllTrashGet = this.operation('GET /v1/secure-messaging/mailboxes/purge-all-trash', noAccept());
}
