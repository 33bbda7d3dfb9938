import { NgModule } from '@angular/core';
import { mapToCanActivate, RouterModule, type Routes } from '@angular/router';
import { DeviceSupportedGuard } from './device-supported-guard';
import { GuestAccessInstructionsComponent } from './guest-access-instructions-component';

const routes: Routes = [
  {
    path: 'lobby',
    canActivate: mapToCanActivate([DeviceSupportedGuard]),
    loadComponent: () => import('./guest-access-lobby-component').then((m) => m.GuestAccessLobbyComponent),
  },
  { path: 'instructions', component: GuestAccessInstructionsComponent },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class TelehealthGuestModule {}
