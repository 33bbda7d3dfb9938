/*
 * Declares the calls that list, add, edit and delete reminders and read the assignTo data.
 */
import { Injectable } from '@angular/core';
import { apiVersion, body, json, noAccept, query, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyRemindersApi extends LegacyClient {
  readonly remindersCreateReminder = this.operation('POST /api/reminders/add', json(), required(body('reminder')), apiVersion);
  /**
   * Deletion is a POST with the rid in the query, not a DELETE.
   */
  readonly remindersDeleteReminder = this.operation('POST /api/reminders/delete', noAccept(), required(query('rid')), apiVersion);
  readonly remindersGetAssignTo = this.operation('GET /api/reminders/assignTo', json(), apiVersion);
  readonly remindersGetList = this.operation('GET /api/Reminders', json(), apiVersion);
  /**
   * The route has no id, so the reminder body has to identify the one being edited.
   */
  readonly remindersUpdateReminder = this.operation('PUT /api/reminders/edit', noAccept(), required(body('reminder')), apiVersion);
}
