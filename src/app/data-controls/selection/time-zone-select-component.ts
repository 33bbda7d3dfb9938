/*
 * Offers time zones in a select box that filters and looks up through two functions instead of
 * holding a list. Both functions go through one getter, which imports the zone module on demand
 * and keeps the resulting list for this component. The editor works on a control that is normally
 * the host's, but a defined `initialValue` puts a new one in its place.
 */
import { Component, effect, input, linkedSignal, output, untracked } from '@angular/core';
import { type AbstractControl, FormControl } from '@angular/forms';
import { requiredValidator } from '../../shared/forms/control-validators';
import { EditorComponent } from '../kit/editor/editor-component';
import { type Query, queryList } from '../kit/query';
import type { TimeZone } from './time-zones';

/** A time zone of the world. The list loads when it is first looked at. */
@Component({
  selector: 'kpt-time-zone-select',
  imports: [EditorComponent],
  template: `
    <kpt-editor
      editorType="dx-select-box"
      class="control"
      valueExpr="id"
      displayExpr="displayName"
      [searchExpr]="['displayName', 'words']"
      [customStoreLoad]="load"
      [customStoreByKey]="find"
      [showClearButton]="true"
      [label]="label()"
      [control]="shownControl()"
      [vReadOnly]="vReadOnly()"
      [width]="width()"
      (dataFieldChange)="dataFieldChange.emit($event)"
      (focusedOut)="focusOut.emit($event)"
    />
  `,
})
export class TimeZoneSelectComponent {
  /**
   * Read only when a control is made from `initialValue`; a control from the host keeps its own
   * validators.
   */
  readonly required = input(false);
  readonly control = input<AbstractControl<unknown>>(new FormControl<unknown>(null));
  readonly vReadOnly = input(false);
  readonly label = input('Local Time Zone');
  readonly initialValue = input<string | null>();
  readonly width = input<string | number>();

  readonly dataFieldChange = output<unknown>();
  readonly focusOut = output<unknown>();

  /**
   * Follows the `control` input but can be overwritten: a replacement stays until the host passes
   * another control.
   */
  protected readonly shownControl = linkedSignal(() => this.control());

  /**
   * The empty `sort` overrides whatever order the query asks for.
   */
  protected readonly load = async (query: Query) => queryList(await this.getZones(), { ...query, sort: [] });
  protected readonly find = async (id: unknown) => (await this.getZones()).find((zone) => zone.id === id);

  private zones: readonly TimeZone[] | undefined;

  constructor() {
    effect(() => {
      const value = this.initialValue();
      // Undefined means that the host gave no value. Null goes on and makes an empty control.
      if (value === undefined) return;
      // Reading `required` in here doesn't make it a dependency, so a later change of it won't
      // replace the control and lose what was chosen.
      untracked(() => {
        // It takes the place of the host's.
        this.shownControl.set(new FormControl<unknown>(value, this.required() ? requiredValidator : null));
      });
    });
  }

  private async getZones(): Promise<readonly TimeZone[]> {
    const { listTimeZones } = await import('./time-zones');
    // Assigned after the import, without a further pause, so calls that overlap still share one
    // list.
    return (this.zones ??= listTimeZones());
  }
}
