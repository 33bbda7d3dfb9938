/*
 * Declares two reads, the practice and its history; neither takes an id, so no parameter here
 * selects a practice.
 */
import { Injectable } from '@angular/core';
import { apiVersion, json } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyPracticeApi extends LegacyClient {
  readonly practiceGetHistory = this.operation('GET /api/practice/history', json(), apiVersion);
  readonly practiceGetPractice = this.operation('GET /api/practice', json(), apiVersion);
}
