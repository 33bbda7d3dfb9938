import { randomUUID } from 'node:crypto';
import type { InsurancePhoto, InsurancePhotoUpload } from '../../src/app/api/portal-v2/insurance-photo.ts';
import type { Answer, Call, Routes } from '../service.ts';
import { copied, state } from '../state.ts';
import type { CardPhoto } from './portal-state.ts';

const extensions = ['png', 'jpg', 'jpeg'];

const photosOf = (patientUid?: string) => state.cardPhotos.filter((photo) => photo.patientUid === patientUid);
const fileNameOf = ({ id, extension }: CardPhoto) => `${id}.${extension}`;

/** A photo that no insurance refers to is a draft: its form hasn't been saved yet. */
function describe(photo: CardPhoto, patients: typeof state.patients): InsurancePhoto {
  const insurances = patients[photo.patientUid]?.insurances ?? [];
  const isSaved = insurances.some(({ frontPhotoId, backPhotoId }) => [frontPhotoId, backPhotoId].includes(photo.id));
  return { id: photo.id, fileName: fileNameOf(photo), status: isSaved ? 'Saved' : 'Drafted' };
}

const showPicture = ({ path }: Call): Answer => {
  const photo = photosOf(path['patientUid']).find((one) => fileNameOf(one) === path['fileName']);
  return photo ? [200, photo.picture, { 'Content-Type': `image/${photo.extension}` }] : [404];
};

export const insurancePhotoRoutes: Routes = {
  'GET /v2/patients/{patientUid}/insurance-photos': ({ path }) => {
    const { patients } = copied();
    return [200, { photos: photosOf(path['patientUid']).map((photo) => describe(photo, patients)) }];
  },

  'POST /v2/patients/{patientUid}/insurance-photos/upload': ({ path, body }) => {
    const { insuranceImage, type: side } = body as InsurancePhotoUpload;
    const { extension } = insuranceImage;
    const picture = Buffer.from(insuranceImage.data, 'base64');
    if (!extensions.includes(extension) || picture.length === 0 || !['Front', 'Back'].includes(side)) return [400];
    const photo = { id: randomUUID(), patientUid: path['patientUid'] ?? '', side, extension, picture };
    state.cardPhotos.push(photo);
    const location = `/v2/patients/${photo.patientUid}/insurance-photos/${fileNameOf(photo)}/download`;
    return [201, undefined, { Location: location }];
  },

  'GET /v2/patients/{patientUid}/insurance-photos/{fileName}': showPicture,
  'GET /v2/patients/{patientUid}/insurance-thumbs/{fileName}': showPicture,

  'DELETE /v2/patients/{patientUid}/insurance-photos/{photoId}': ({ path }) => {
    const photo = photosOf(path['patientUid']).find(({ id }) => id === path['photoId']);
    if (!photo) return [404];
    state.cardPhotos = state.cardPhotos.filter((one) => one !== photo);
    return [204];
  },
};
