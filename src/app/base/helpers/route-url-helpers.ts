import type { RouterStateSnapshot } from '@angular/router';

// Where a page may be left for without asking about unsaved changes.

export function isLoginUrl({ url }: Pick<RouterStateSnapshot, 'url'>): boolean {
  return url.includes('login');
}

export function isInsurancePhotoUrl({ url }: Pick<RouterStateSnapshot, 'url'>): boolean {
  return url.includes('insurance-photo');
}
