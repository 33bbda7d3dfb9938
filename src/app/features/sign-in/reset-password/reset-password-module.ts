import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ResetPasswordFormPage } from './reset-password-form-page';
import { ResetPasswordRequestPage } from './reset-password-request-page';

/** For whoever has forgotten the password: asking for a mailed link, and where that leads. */
@NgModule({
  imports: [
    RouterModule.forChild([
      { path: '', component: ResetPasswordRequestPage },
      { path: ':practiceRoute/:key', component: ResetPasswordFormPage },
    ]),
  ],
})
export class ResetPasswordModule {}
