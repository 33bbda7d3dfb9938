/** A question with two answers, by the dictionary's keys. */
export interface Confirmation {
  readonly title: string;
  readonly subtitle?: string;
  readonly confirmationText: string;
  readonly cancellationText: string;
  /** Puts the button that cancels first, since we recommend what it does. */
  readonly swapButtonOrders?: boolean;
  /** Makes the button that confirms red. */
  readonly isDestructive?: boolean;
}

/** `onlyInNewLogic`: asked only where photos are saved in the new way; if false, only in the old way. */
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
    isDestructive: true,
  },
  losePhotos: {
    title: 'insurancePhoto.CONFIRM_TO_DELETE',
    subtitle: 'insurancePhoto.ATTENTION_CHANGE_INSURANCE',
    confirmationText: 'insurancePhoto.PROCEED_AND_DELETE',
    cancellationText: 'app.CANCEL',
    onlyInNewLogic: false,
    isDestructive: true,
  },
  deletePhoto: {
    title: 'insurancePhoto.DELETE_PHOTO',
    subtitle: 'insurancePhoto.ARE_YOU_SURE_DELETE_PHOTO',
    ...yesOrNo,
    isDestructive: true,
  },
  skipMissingPhotos: {
    title: 'insurancePhoto.MISSING_PHOTO.', // the insurance's number follows, from 0
    subtitle: 'insurancePhoto.ENHANCE_BY_ADDING_PHOTOS',
    confirmationText: 'insurancePhoto.SKIP_FOR_NOW',
    cancellationText: 'insurancePhoto.ADD_PHOTOS',
    swapButtonOrders: true,
  },
  skipOtherSide: {
    title: 'insurancePhoto.CONTINUE_UPLOAD_PHOTO_OF_SIDE.', // the side of the card follows
    confirmationText: 'insurancePhoto.SKIP_FOR_NOW',
    cancellationText: 'insurancePhoto.ADD_PHOTO',
    swapButtonOrders: true,
  },
} as const satisfies Record<string, InsuranceConfirmation>;
