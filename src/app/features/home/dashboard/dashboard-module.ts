import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { DashboardComponent } from './dashboard-component';

/** What the menu loads for the home page. */
@NgModule({ imports: [RouterModule.forChild([{ path: '', component: DashboardComponent }])] })
export class DashboardModule {}
