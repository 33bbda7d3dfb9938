/** A picture of one side of an insurance card. */
export interface InsurancePhoto {
  id: string;
  fileName: string;
  /** "Drafted" until an insurance is saved with the photo. */
  status: 'Drafted' | 'Saved';
}

export interface InsurancePhotoUpload {
  insuranceImage: {
    /** Base-64, without the prefix of a data URL. */
    data: string;
    /** Such as "jpeg". */
    extension: string;
  };
  type: 'Front' | 'Back';
}
