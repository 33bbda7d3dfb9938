/*
 * Registers loginRoutes as child routes for whichever module imports it.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { loginRoutes } from './login-routes';

@NgModule({ imports: [RouterModule.forChild(loginRoutes)] })
export class LoginRoutingModule {}
