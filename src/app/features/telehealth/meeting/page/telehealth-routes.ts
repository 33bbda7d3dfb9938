import { inject } from '@angular/core';
import type { Routes } from '@angular/router';
import { UserContextService } from '../../../../core/session/user-context-service';
import { TelehealthComponent } from './telehealth-component';
import { TelehealthMeetingPage } from './telehealth-meeting-page';

export const telehealthRoutes: Routes = [
  {
    path: '',
    component: TelehealthComponent,
    resolve: { isGuest: () => inject(UserContextService).isGuest() },
    children: [{ path: '', component: TelehealthMeetingPage }],
  },
];
