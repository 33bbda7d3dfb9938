/*
 * Declares the calls that list, add and edit places of service.
 */
import { Injectable } from '@angular/core';
import { apiVersion, body, json, noAccept, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyPlacesOfServiceApi extends LegacyClient {
  readonly placesOfServiceAddPlaceOfServices = this.operation('POST /api/places-of-service/add', json(), required(body('placeOfServiceDto')), apiVersion);
  readonly placesOfServiceGet = this.operation('GET /api/places-of-service', json(), apiVersion);
  /**
   * Uses noAccept where adding uses json. The route has no id, so the placeOfServiceDto body has
   * to identify the entry.
   */
  readonly placesOfServiceUpdatePlaceOfServices = this.operation('PUT /api/places-of-service/edit', noAccept(), required(body('placeOfServiceDto')), apiVersion);
}
