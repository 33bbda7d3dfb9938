import { NgModule } from '@angular/core';
import { RouterModule, type Routes } from '@angular/router';
import { LoginLandingPage } from './welcome/login-landing-page';

const routes: Routes = [
  {
    path: 'authorize',
    loadComponent: () => import('./mailed-link/login-authorize-page').then((m) => m.LoginAuthorizePage),
  },
  { path: 'login', loadComponent: () => import('./login/login-page').then((m) => m.LoginPage) },
  {
    path: 'forgot-password',
    loadComponent: () => import('./forgot-password/forgot-password-page').then((m) => m.ForgotPasswordPage),
  },
  {
    path: 'expired-link',
    loadComponent: () => import('./mailed-link/expired-link-page').then((m) => m.ExpiredLinkPage),
  },
  { path: 'email-sent', loadComponent: () => import('./mailed-link/email-sent-page').then((m) => m.EmailSentPage) },
  {
    path: 'select-account',
    loadComponent: () => import('./choose-account/select-account-page').then((m) => m.SelectAccountPage),
  },
  { path: '', component: LoginLandingPage },
];

/** The pages of everybody who isn't signed in yet. */
@NgModule({ imports: [RouterModule.forChild(routes)] })
export class LoginRoutingModule {}
