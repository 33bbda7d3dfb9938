/** On an iPhone, photos and documents have separate pickers. */
export const AttachmentSource = {
  Photos: 'photos',
  Documents: 'documents',
} as const;
export type AttachmentSource = (typeof AttachmentSource)[keyof typeof AttachmentSource];
