export const AppAlertMode = { ImportantUpdate: 'ImportantUpdate', UpdateAvailable: 'UpdateAvailable' } as const;
export type AppAlertMode = (typeof AppAlertMode)[keyof typeof AppAlertMode];
