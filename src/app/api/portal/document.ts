/** A document that the practice offers to its patients. */
export interface PortalDocumentDto {
  rid: number;
  name: string;
}

/** A document of the patient's own chart that the practice shares. */
export interface SharedDocument {
  rid: number;
  documentName: string;
  documentDate: string;
}
