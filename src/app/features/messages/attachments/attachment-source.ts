/** Where a file comes from on an iPhone, which keeps photos apart. */
export const AttachmentSource = {
  Photos: 'photos',
  Documents: 'documents',
} as const;
export type AttachmentSource = (typeof AttachmentSource)[keyof typeof AttachmentSource];
