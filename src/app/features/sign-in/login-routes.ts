/*
 * Maps the paths of the sign-in pages to components and puts guards on leaving them. Except for
 * the landing page at the empty path, each component comes through a dynamic import of its own.
 * endSignIn stands on the pages where leaving may have to end a half-finished sign-in, and lets
 * further sign-in pages through.
 */
import { NgModule } from '@angular/core';
import { type CanDeactivateFn, RouterModule, type Routes } from '@angular/router';
import type { SelectAccountPage } from './choose-account/select-account-page';
import { endSignIn } from './end-sign-in';
import { LoginLandingPage } from './welcome/login-landing-page';

/**
 * Leaves the decision to the page, which gets the address asked for. The page is imported as a
 * type only, so its code isn't loaded with this table.
 */
const whenAccountIsChosen: CanDeactivateFn<SelectAccountPage> = (page, _route, _state, { url }) =>
  page.mayBeLeftFor(url);

/** Only the code of the first page is loaded with this table. */
export const loginRoutes: Routes = [
  {
    path: 'authorize',
    data: { preload: 'last' },
    loadComponent: () => import('./mailed-link/login-authorize-page').then((m) => m.LoginAuthorizePage),
    canDeactivate: [endSignIn],
  },
  {
    path: 'login',
    loadComponent: () => import('./login/login-page').then((m) => m.LoginPage),
    canDeactivate: [endSignIn],
  },
  {
    path: 'forgot-password',
    data: { preload: 'last' },
    loadComponent: () => import('./forgot-password/forgot-password-page').then((m) => m.ForgotPasswordPage),
    canDeactivate: [endSignIn],
  },
  {
    path: 'expired-link',
    data: { preload: 'last' },
    loadComponent: () => import('./mailed-link/expired-link-page').then((m) => m.ExpiredLinkPage),
    canDeactivate: [endSignIn],
  },
  {
    path: 'email-sent',
    data: { preload: 'last' },
    loadComponent: () => import('./mailed-link/email-sent-page').then((m) => m.EmailSentPage),
  },
  {
    path: 'select-account',
    data: { preload: 'last' },
    // Both guards have to agree before this page is left.
    loadComponent: () => import('./choose-account/select-account-page').then((m) => m.SelectAccountPage),
    canDeactivate: [endSignIn, whenAccountIsChosen],
  },
  { path: '', component: LoginLandingPage },
];

@NgModule({ imports: [RouterModule.forChild(loginRoutes)] })
export class LoginRoutingModule {}

@NgModule({ imports: [LoginRoutingModule] })
export class LoginModule {}
