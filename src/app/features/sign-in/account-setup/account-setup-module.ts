/*
 * Joins the setup routes with the services their pages share, so that the accepted code is still
 * known when the account is made.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { AccessCodeService } from './access-code-service';
import { accountSetupRoutes } from './account-setup-routes';
import { AccountSetupService } from './account-setup-service';

@NgModule({
  imports: [RouterModule.forChild(accountSetupRoutes)],
  providers: [AccessCodeService, AccountSetupService],
})
export class AccountSetupModule {}
