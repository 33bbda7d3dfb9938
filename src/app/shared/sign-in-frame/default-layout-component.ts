import { booleanAttribute, Component, input, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { LaterDirective } from '../pages/later-directive';
import { LogoComponent } from '../widgets/logo-component';
import { LogoType } from '../widgets/logo-type';
import { foreignServerWarning } from './foreign-server-warning';

/** The middle of a signed-out page. Quick taps on its logo show a button to the settings. */
@Component({
  selector: 'kpt-default-layout',
  templateUrl: './default-layout-component.html',
  styles: `
    :host {
      display: contents;
    }
    /* A spinner below the logo: the first screen shouldn't load Ionic's. */
    .ring {
      position: absolute;
      inset: calc(50% + 100px) 0 auto;
      width: 32px;
      height: 32px;
      margin: auto;
      border: 3px solid var(--line);
      border-top-color: var(--ion-color-primary);
      border-radius: 50%;
      animation: ring 1s linear infinite;
    }
    @keyframes ring {
      to {
        transform: rotate(1turn);
      }
    }
  `,
  imports: [IonContent, LaterDirective, LogoComponent, TranslatePipe],
})
export class DefaultLayoutComponent {
  readonly showLogo = input(true, { transform: booleanAttribute });
  readonly isLoading = input(false, { transform: booleanAttribute });
  readonly logoWidth = input(80);
  readonly logoType = input<LogoType>(LogoType.Transparent);
  /** Puts the page's elements with the attribute `flex` beside the logo. */
  readonly flex = input(false, { transform: booleanAttribute });

  /** 1 while the button to the settings is shown, else 0. */
  protected readonly appMode = signal(0);
  protected readonly serverWarning = foreignServerWarning();
  protected readonly settingsButton = () =>
    import('./settings-button-component').then((m) => m.SettingsButtonComponent);

  protected switchAppMode(): void {
    this.appMode.update((mode) => 1 - mode);
  }
}
