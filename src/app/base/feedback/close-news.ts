/** Closes messages about what went well. Errors and warnings stay. */
export function closeNews(): void {
  const news = 'ion-toast:not(.tarnel-error-toast, .error, .warning)';
  for (const toast of document.querySelectorAll<HTMLIonToastElement>(news)) void toast.dismiss();
}
