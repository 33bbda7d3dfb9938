import { Component, Input, input, linkedSignal, output, signal, untracked } from '@angular/core';
import { type AbstractControl, FormControl } from '@angular/forms';
import { requiredValidator } from '../../app/shared/forms/control-validators';
import { EditorComponent } from '../kit/editor/editor-component';
import { type Query, queryList } from '../kit/query';
import type { TimeZone } from './time-zones';

interface Binding {
  readonly control: AbstractControl<unknown>;
  readonly initialValue: string | null | undefined;
}

/** Chooses a time zone. The list loads when it first opens. */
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
      [control]="control"
      [vReadOnly]="vReadOnly()"
      [width]="width()"
      (dataFieldChange)="dataFieldChange.emit($event)"
      (focusedOut)="focusOut.emit($event)"
    />
  `,
})
export class TimeZoneSelectComponent {
  readonly required = input(false);
  readonly vReadOnly = input(false);
  readonly label = input('Local Time Zone');
  readonly initialValue = input<string | null>();
  readonly width = input<string | number>();

  readonly dataFieldChange = output<unknown>();
  readonly focusOut = output<unknown>();

  private readonly hostControl = signal<AbstractControl<unknown>>(new FormControl<unknown>(null));
  /** The host's control, until an `initialValue` arrives: that makes a new control, which takes its place. */
  private readonly boundControl = linkedSignal<Binding, AbstractControl<unknown>>({
    source: () => ({ control: this.hostControl(), initialValue: this.initialValue() }),
    computation: ({ control, initialValue }, before) => {
      if (initialValue !== undefined && initialValue !== before?.source.initialValue)
        return new FormControl<unknown>(initialValue, untracked(this.required) ? requiredValidator : null);
      return before?.source.control === control ? before.value : control;
    },
  });

  protected readonly load = async (query: Query) => queryList(await this.getZones(), { ...query, sort: [] });
  protected readonly find = async (id: unknown) => (await this.getZones()).find((zone) => zone.id === id);

  private zones: readonly TimeZone[] | undefined;

  /** The control in use, also for hosts to read. */
  @Input() get control(): AbstractControl<unknown> {
    return this.boundControl();
  }
  set control(control: AbstractControl<unknown>) {
    this.hostControl.set(control);
  }

  private async getZones(): Promise<readonly TimeZone[]> {
    const { listTimeZones } = await import('./time-zones');
    return (this.zones ??= listTimeZones());
  }
}
