import { ChangeDetectionStrategy, Component, forwardRef, ViewChild, ViewContainerRef } from '@angular/core';
import { defineCustomElement } from '@ionic/core/components/ion-router-outlet.js';
import { IonRouterOutlet } from 'ionic-parts/directives/navigation/router-outlet';

/**
 * Ionic's page stack. Its own component stands in a file that also brings the form controls,
 * and with them Angular's forms, into the first load.
 */
@Component({
  // eslint-disable-next-line @angular-eslint/component-selector -- Ionic's element
  selector: 'ion-router-outlet',
  host: { class: 'pages' }, // else Angular takes it for Ionic's own
  template: '<ng-container #outletContent><ng-content /></ng-container>',
  // eslint-disable-next-line @angular-eslint/prefer-on-push-component-change-detection -- pages live in this view
  changeDetection: ChangeDetectionStrategy.Eager,
  providers: [{ provide: IonRouterOutlet, useExisting: forwardRef(() => RouterOutlet) }],
})
export class RouterOutlet extends IonRouterOutlet {
  /** Where pages are put; Ionic looks for it under this name before the first change detection. */
  @ViewChild('outletContent', { read: ViewContainerRef, static: true }) override outletContent!: ViewContainerRef;
}

defineCustomElement();
