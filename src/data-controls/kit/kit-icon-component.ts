/*
 * Draws an icon from the class text of a host page: as an Ionicons picture if an entry of
 * `pictures` occurs in it, otherwise as an `<i>` element with these classes. Screen readers skip
 * both, so the button around an icon has to carry the name.
 */
import { Component, computed, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import {
  calendarOutline,
  chevronBackOutline,
  chevronDownOutline,
  chevronForwardOutline,
  chevronUpOutline,
  closeOutline,
  ellipsisHorizontalOutline,
  eyeOffOutline,
  eyeOutline,
  informationCircleOutline,
  timeOutline,
  warningOutline,
} from 'ionicons/icons';

/** Icon classes of host pages that are drawn as our own pictures. The host's icon font draws all others. */
const pictures = [
  ['fa-info-circle', informationCircleOutline],
  ['exclamation-triangle', warningOutline],
  ['fa-eye-slash', eyeOffOutline],
  ['fa-eye', eyeOutline],
  ['fa-xmark', closeOutline],
  ['fa-ellipsis', ellipsisHorizontalOutline],
  ['fa-calendar', calendarOutline],
  ['fa-clock', timeOutline],
  ['fa-chevron-up', chevronUpOutline],
  ['fa-chevron-down', chevronDownOutline],
  ['fa-chevron-left', chevronBackOutline],
  ['fa-angles-left', chevronBackOutline],
  ['fa-angles-right', chevronForwardOutline],
  ['fa-chevron-right', chevronForwardOutline],
] as const;

@Component({
  selector: 'kpt-kit-icon',
  imports: [IonIcon],
  template: `
    @if (picture(); as picture) {
      <ion-icon [class]="icon()" [icon]="picture" aria-hidden="true" />
      @if (isDouble()) {
        <ion-icon [icon]="picture" aria-hidden="true" />
      }
    } @else {
      <i [class]="icon()" aria-hidden="true"></i>
    }
  `,
})
export class KitIconComponent {
  readonly icon = input<string | null | undefined>('');
  /**
   * The first entry that occurs in the text wins, so longer names must come before those they
   * contain: 'fas fa-eye-slash' also includes 'fa-eye'. Null or an empty text finds no picture.
   */
  protected readonly picture = computed(() => pictures.find(([part]) => this.icon()?.includes(part))?.[1]);

  /**
   * The 'fa-angles' entries share their picture with the single chevrons and are told apart by
   * drawing it twice.
   */
  protected readonly isDouble = computed(() => this.icon()?.includes('fa-angles'));
}
