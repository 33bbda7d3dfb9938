import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { openToLimitedAccess } from '../../../core/guards/page-access';
import { DashboardComponent } from './dashboard-component';

/** What the menu loads for the home page. */
@NgModule({
  imports: [RouterModule.forChild([{ path: '', component: DashboardComponent, data: openToLimitedAccess }])],
})
export class DashboardModule {}
