/*
 * Keeps the component that runs the visit as parent of the meeting page, so the guard sits on the
 * page itself.
 */
import { inject } from '@angular/core';
import type { CanDeactivateFn, Routes } from '@angular/router';
import { UserContextService } from '../../../../core/session/user-context-service';
import { TelehealthComponent } from './telehealth-component';
import { TelehealthMeetingPage } from './telehealth-meeting-page';

/**
 * With no page instance there is nothing to ask, and leaving is allowed.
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
