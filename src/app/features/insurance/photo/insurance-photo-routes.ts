/*
 * Maps three child addresses to standalone pages, each with the same `openToLimitedAccess` data
 * and each fetched only when its route is first visited.
 */
import { NgModule } from '@angular/core';
import { RouterModule, type Routes } from '@angular/router';
import { openToLimitedAccess } from '../../../core/guards/page-access';

const routes: Routes = [
  {
    path: 'view',
    data: openToLimitedAccess,
    loadComponent: () => import('./view-insurance-photo-component').then((m) => m.ViewInsurancePhotoComponent),
  },
  {
    path: 'upload',
    data: openToLimitedAccess,
    loadComponent: () => import('./upload-insurance-photo-component').then((m) => m.UploadInsurancePhotoComponent),
  },
  {
    path: '',
    data: openToLimitedAccess,
    // The service's `takePhoto` ends here: its `openPage()` adds no segment, while `selectPhoto`
    // and `viewPhoto` add 'upload' and 'view'.
    loadComponent: () => import('./insurance-photo-component').then((m) => m.InsurancePhotoComponent),
  },
];

/** `InsurancePhotoService` leads to these pages. */
@NgModule({ imports: [RouterModule.forChild(routes)] })
export class InsurancePhotoModule {}
