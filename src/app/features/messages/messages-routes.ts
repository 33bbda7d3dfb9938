import type { Routes } from '@angular/router';

export const messagesRoutes: Routes = [
  {
    path: 'pages/messages',
    loadComponent: () => import('./mailbox/messages-component').then((m) => m.MessagesComponent),
  },
];
