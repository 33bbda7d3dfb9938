/*
 * Places the meeting page inside the component that runs the visit, and resolves `isGuest` on the
 * parent, whose route data then tells which kind of visitor to use.
 */
import { inject } from '@angular/core';
import type { CanDeactivateFn, Routes } from '@angular/router';
import { UserContextService } from '../../../core/session/user-context-service';
import { TelehealthMeetingPage } from './page/telehealth-meeting-page';
import { TelehealthComponent } from './telehealth-component';

/**
 * Without a page instance, leaving is allowed.
 */
const askToLeaveVisit: CanDeactivateFn<TelehealthMeetingPage | null> = (page) => page?.mayBeLeft() ?? true;

export const telehealthRoutes: Routes = [
  {
    path: '',
    component: TelehealthComponent,
    resolve: { isGuest: () => inject(UserContextService).isGuest },
    children: [{ path: '', component: TelehealthMeetingPage, canDeactivate: [askToLeaveVisit] }],
  },
];
