import { NgModule } from '@angular/core';
import { LoginRoutingModule } from './login-routing-module';

/** Signing in. Only the first page comes with it. */
@NgModule({ imports: [LoginRoutingModule] })
export class LoginModule {}
