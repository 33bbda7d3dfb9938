import { ChangeDetectionStrategy, Component, forwardRef, ViewChild, ViewContainerRef } from '@angular/core';
import { defineCustomElement } from '@ionic/core/components/ion-router-outlet.js';
import { IonRouterOutlet } from 'ionic-parts/directives/navigation/router-outlet';

/** Ionic's page stack. Ionic's own component would bring Angular's forms into the first load. */
@Component({
  // eslint-disable-next-line @angular-eslint/component-selector -- Ionic's element
  selector: 'ion-router-outlet',
  host: { class: 'pages' }, // tells Angular that this isn't Ionic's component, which has the same selector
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
