/** A question with two answers, by the dictionary's keys. */
export interface Confirmation {
  readonly title: string;
  readonly subtitle?: string;
  readonly confirmationText: string;
  readonly cancellationText: string;
  /** The way on that we suggest comes first; here that is the one that cancels. */
  readonly swapButtonOrders?: boolean;
}

/** A practice keeps photos by the old or the new way of saving them; a question of one is no question in the other. */
export interface InsuranceConfirmation extends Confirmation {
  readonly onlyInNewLogic?: boolean;
}

const yesOrNo = { confirmationText: 'app.YES', cancellationText: 'app.NO' };

export const insuranceConfirmations = {
  updatePhoto: {
    title: 'insurancePhoto.UPDATE_INSURANCE',
    subtitle: 'insurancePhoto.ARE_YOU_SURE_UPDATE_INSURANCE',
    confirmationText: 'insurancePhoto.CONFIRM',
    cancellationText: 'insurancePhoto.REVIEW_INFO',
    onlyInNewLogic: true,
  },
  deleteInsurance: {
    title: 'insurancePhoto.DELETE_INSURANCE',
    subtitle: 'insurancePhoto.ARE_YOU_SURE_DELETE_INSURANCE',
    ...yesOrNo,
    onlyInNewLogic: true,
  },
  losePhotos: {
    title: 'insurancePhoto.CONFIRM_TO_DELETE',
    subtitle: 'insurancePhoto.ATTENTION_CHANGE_INSURANCE',
    confirmationText: 'insurancePhoto.PROCEED_AND_DELETE',
    cancellationText: 'app.CANCEL',
    onlyInNewLogic: false,
  },
  deletePhoto: {
    title: 'insurancePhoto.DELETE_PHOTO',
    subtitle: 'insurancePhoto.ARE_YOU_SURE_DELETE_PHOTO',
    ...yesOrNo,
  },
  skipMissingPhotos: {
    title: 'insurancePhoto.MISSING_PHOTO.', // and which insurance, from 0
    subtitle: 'insurancePhoto.ENHANCE_BY_ADDING_PHOTOS',
    confirmationText: 'insurancePhoto.SKIP_FOR_NOW',
    cancellationText: 'insurancePhoto.ADD_PHOTOS',
    swapButtonOrders: true,
  },
  skipOtherSide: {
    title: 'insurancePhoto.CONTINUE_UPLOAD_PHOTO_OF_SIDE.', // and the side
    confirmationText: 'insurancePhoto.SKIP_FOR_NOW',
    cancellationText: 'insurancePhoto.ADD_PHOTO',
    swapButtonOrders: true,
  },
} as const satisfies Record<string, InsuranceConfirmation>;
