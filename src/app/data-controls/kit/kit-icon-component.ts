/*
 * Turns an icon class string from a host into a drawn picture. The table is searched for a
 * fragment that occurs in the string; a match gives the name of an Ionicon, and no match leaves
 * the class on a plain `i` element. The constructor registers the pictures that the table can
 * name, so table and registration have to change together.
 */
import { Component, computed, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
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

/** The classes by which hosts name a few pictures of ours. Any other class is drawn by the host's own icon font. */
const pictures = [
  ['fa-info-circle', 'information-circle-outline'],
  ['exclamation-triangle', 'warning-outline'],
  ['fa-eye-slash', 'eye-off-outline'],
  ['fa-eye', 'eye-outline'],
  ['fa-xmark', 'close-outline'],
  ['fa-ellipsis', 'ellipsis-horizontal-outline'],
  ['fa-calendar', 'calendar-outline'],
  ['fa-clock', 'time-outline'],
  ['fa-chevron-up', 'chevron-up-outline'],
  ['fa-chevron-down', 'chevron-down-outline'],
  ['fa-chevron-left', 'chevron-back-outline'],
  ['fa-angles-left', 'chevron-back-outline'],
  ['fa-angles-right', 'chevron-forward-outline'],
  ['fa-chevron-right', 'chevron-forward-outline'],
] as const;

@Component({
  selector: 'kpt-kit-icon',
  imports: [IonIcon],
  template: `
    @if (picture(); as name) {
      <ion-icon [class]="icon()" [name]="name" aria-hidden="true" />
      @if (isDouble()) {
        <ion-icon [name]="name" aria-hidden="true" />
      }
    } @else {
      <i [class]="icon()" aria-hidden="true"></i>
    }
  `,
})
export class KitIconComponent {
  readonly icon = input<string | null | undefined>('');
  /**
   * The first fragment found wins, so a longer class must stand before one that it contains: "fa
   * fa-eye-slash" also includes "fa-eye" and would otherwise get the open eye. A null or empty
   * icon matches nothing.
   */
  protected readonly picture = computed(() => pictures.find(([part]) => this.icon()?.includes(part))?.[1]);

  /**
   * Ionicons gets one chevron drawn twice here: "fa-angles-left" shows `chevron-back-outline` two
   * times, and only the first carries the host's classes.
   */
  protected readonly isDouble = computed(() => this.icon()?.includes('fa-angles'));

  constructor() {
    // Ionicons files these under dashed names, `eyeOffOutline` as "eye-off-outline", which is how
    // the table refers to them.
    addIcons({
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
    });
  }
}
