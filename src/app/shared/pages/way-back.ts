import { inject } from '@angular/core';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { NavController } from '@ionic/angular/nav-controller';

/**
 * Goes from a page under the menu to the one before it, or to `otherwise` if there is none. That then takes the page's
 * place in the browser's history.
 */
export function wayBack(otherwise: string): () => Promise<void> {
  const pages = inject(IonRouterOutlet, { optional: true });
  const navigation = inject(NavController);
  return async () => {
    const isBack = await pages?.pop();
    if (!isBack) await navigation.navigateBack(otherwise, { replaceUrl: true });
  };
}
