/*
 * Shows buttons for the test links and a form that opens the authorize page with a typed key. The
 * buttons and the form go through Ionic's `NavController`, forward, so that "back" returns to the
 * menu's page. The way back to the main menu is only an event, since the menu is part of the
 * landing page and not a page of its own.
 */
import { Component, inject, output } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonInput } from '@ionic/angular/ion-input';
import { NavController } from '@ionic/angular/nav-controller';
import { appRoutePaths } from '../../../core/routes/app-route-paths';

/** Leads testers to pages that are otherwise reached only by a mailed link. */
@Component({
  selector: 'kpt-test-menu',
  imports: [IonButton, IonInput, ReactiveFormsModule],
  template: `
    @for (link of TEST_LINKS; track link.route) {
      <ion-button expand="block" fill="outline" (click)="navigate(link.route)">{{ link.text }}</ion-button>
    }
    <form [formGroup]="testLoginKeyForm" (ngSubmit)="navigateLoginAuthorize()">
      <div class="field"><ion-input formControlName="key" placeholder="key" aria-label="key" /></div>
      <ion-button expand="block" type="submit">login with key</ion-button>
    </form>
    <ion-button expand="block" fill="clear" (click)="mainMenu.emit()">Main Menu</ion-button>
  `,
})
export class TestMenuComponent {
  /**
   * The landing page subscribes to this in `listenTo` and hides the test links.
   */
  readonly mainMenu = output();
  private readonly navigation = inject(NavController);

  protected readonly TEST_LINKS = [
    { text: 'Access Code', route: appRoutePaths.activateAccount },
    { text: 'Expired Link', route: appRoutePaths.expiredLink },
  ];
  /**
   * Non-nullable, so the key is an empty string rather than null, even after a reset of the form.
   */
  protected readonly testLoginKeyForm = new FormGroup({ key: new FormControl('', { nonNullable: true }) });

  protected navigate(route: string): void {
    void this.navigation.navigateForward(route);
  }

  protected navigateLoginAuthorize(): void {
    const { key } = this.testLoginKeyForm.getRawValue();
    // An empty key does nothing. Otherwise the key goes along as a query parameter, as in
    // `?key=abc`.
    if (key) void this.navigation.navigateForward(appRoutePaths.authorize, { queryParams: { key } });
  }
}
