export const PermissionKind = {
  Camera: 0,
  Microphone: 1,
  CameraAndMicrophone: 2,
  Photos: 3,
  Notifications: 4,
} as const;
export type PermissionKind = (typeof PermissionKind)[keyof typeof PermissionKind];
