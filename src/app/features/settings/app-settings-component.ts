/*
 * Shows the app's settings on this device and saves the changes made to them. The settings arrive
 * once on opening and again whenever the app service announces a change; both ways run through
 * show, which keeps the loaded object and fills the form. Finishing lays the typed addresses over
 * that object, saves it, passes the language to its own service and goes to the start page.
 * Resetting leaves the work to the two services and stays on the page.
 */
import { Component, DestroyRef, inject, type OnInit, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { IonBackButton } from '@ionic/angular/ion-back-button';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInput } from '@ionic/angular/ion-input';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { warningOutline } from 'ionicons/icons';
import { forkJoin } from 'rxjs';
import { LocalDatePipe } from '../../base/helpers/local-date-pipe';
import type { AppSettings } from '../../core/config/app-settings';
import { LanguageService } from '../../core/language/language-service';
import { defaultLanguage, languages } from '../../core/language/languages';
import { AppService } from '../../core/updates/app-service';

/**
 * The control takes over the text when the field loses the focus, not at each key press.
 */
const waitForBlur = () => new FormControl('', { nonNullable: true, updateOn: 'blur' });

/** Language and service addresses of this one device; no menu leads here. */
@Component({
  selector: 'kpt-app-settings',
  templateUrl: './app-settings-component.html',
  imports: [
    IonBackButton,
    IonButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonIcon,
    IonInput,
    IonSelect,
    IonSelectOption,
    IonToolbar,
    LocalDatePipe,
    ReactiveFormsModule,
    TranslatePipe,
  ],
})
export class AppSettingsComponent implements OnInit {
  private readonly app = inject(AppService);
  private readonly language = inject(LanguageService);
  private readonly navigation = inject(NavController);
  private readonly destroyRef = inject(DestroyRef);

  protected readonly languages = languages;
  /**
   * Each key is the name of a setting and of a control in the form, so a further address needs an
   * entry in both places.
   */
  protected readonly addresses = [
    { key: 'API_BASE_PATH', label: 'Patient/URL' },
    { key: 'SECURE_MESSAGING_API_BASE', label: 'SecureMessage/URL' },
    { key: 'NOTIFICATION_SERVICE_URL', label: 'Notification/URL' },
  ];
  /**
   * Null until settings have arrived; done saves nothing before that.
   */
  protected readonly data = signal<AppSettings | null>(null);
  protected readonly form = new FormGroup({
    language: new FormControl<string>(defaultLanguage, { nonNullable: true }),
    API_BASE_PATH: waitForBlur(),
    SECURE_MESSAGING_API_BASE: waitForBlur(),
    NOTIFICATION_SERVICE_URL: waitForBlur(),
  });
  protected readonly icons = { warningOutline };

  ngOnInit(): void {
    // Subscribed before the first load, so that a change announced in the meantime isn't missed.
    this.app.settingChanged.pipe(takeUntilDestroyed(this.destroyRef)).subscribe((settings) => {
      this.show(settings);
    });
    // Waits for both answers, so the addresses and the language are filled in together.
    forkJoin([this.app.get(), this.language.getCurrentLanguage()])
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(([settings, code]) => {
        this.show(settings);
        // The language has its own source and is patched separately; a missing code selects the
        // default.
        this.form.patchValue({ language: code ?? defaultLanguage });
      });
  }

  protected done(): void {
    const settings = this.data();
    if (!settings) return;
    // the form gets the typed text only when its field loses the focus
    (document.activeElement as HTMLElement | null)?.blur();
    // Has to follow the blur, which commits the text still being typed. The language is split off
    // because it isn't saved with the addresses.
    const { language, ...addresses } = this.form.getRawValue();
    // The order of the spreads matters: the loaded settings keep the values the form doesn't show,
    // and the typed addresses replace the loaded ones.
    this.app.update({ ...settings, ...addresses, lastUpdated: Date.now() });
    this.language.updateLanguage(language);
    void this.navigation.navigateRoot('/');
  }

  protected reset(): void {
    this.language.setDefault();
    this.app.reset();
  }

  private show(settings: AppSettings | null): void {
    this.data.set(settings);
    // Settings without a control are ignored by patchValue, whereas setValue would throw on them.
    // Text not yet saved is overwritten.
    if (settings) this.form.patchValue(settings);
  }
}
