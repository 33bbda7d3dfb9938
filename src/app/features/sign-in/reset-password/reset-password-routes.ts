import { inject, NgModule } from '@angular/core';
import { RouterModule, type Routes } from '@angular/router';
import { ResetPasswordFormPage } from './reset-password-form-page';
import { ResetPasswordRequestPage } from './reset-password-request-page';
import { ResetPasswordService } from './reset-password-service';

export const resetPasswordRoutes: Routes = [
  { path: '', component: ResetPasswordRequestPage },
  {
    path: ':practiceRoute/:key',
    component: ResetPasswordFormPage,
    canDeactivate: [() => inject(ResetPasswordService).leave()],
  },
];

@NgModule({ imports: [RouterModule.forChild(resetPasswordRoutes)] })
export class ResetPasswordModule {}
