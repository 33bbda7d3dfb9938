import { Component, input, type OnInit, output, signal } from '@angular/core';
import { type AbstractControl, FormControl } from '@angular/forms';
import { EditorComponent } from '../kit/editor/editor-component';
import { provinces, type State, usaStates } from './usa-states';

@Component({
  selector: 'kpt-usa-state-select',
  imports: [EditorComponent],
  template: `
    @if (multiselect()) {
      <kpt-editor
        editorType="dx-tag-box"
        class="control"
        [label]="label()"
        [dataSource]="states()"
        [control]="control()"
        [valueExpr]="valueExpr()"
        [displayExpr]="displayExpr()"
        [maxDisplayedTags]="10"
        [vReadOnly]="vReadOnly()"
        [searchExpr]="['code']"
        [searchMode]="searchMode()"
        [forceDisabled]="forceDisabled()"
        [itemTemplate]="state"
        [placeholder]="placeholder()"
        (dataFieldChange)="dataFieldChange.emit($event)"
        (focusedOut)="focusOut.emit($event)"
      />
    } @else {
      <kpt-editor
        editorType="dx-select-box"
        class="control"
        [label]="label()"
        [dataSource]="states()"
        [control]="control()"
        [valueExpr]="valueExpr()"
        [displayExpr]="displayExpr()"
        [searchExpr]="searchExpr()"
        [searchMode]="searchMode()"
        [itemTemplate]="state"
        [vReadOnly]="vReadOnly()"
        [dropdownOptions]="{ minWidth: '18em' }"
        [renderRequiredLabel]="renderRequiredLabel()"
        [forceDisabled]="forceDisabled()"
        [placeholder]="placeholder()"
        (dataFieldChange)="dataFieldChange.emit($event)"
      />
    }
    <ng-template #state let-item>
      <span class="state-item"
        ><span class="state-title">{{ item.description }}</span> ({{ item.code }})</span
      >
    </ng-template>
  `,
})
export class UsaStateSelectComponent implements OnInit {
  readonly multiselect = input(false);
  readonly control = input<AbstractControl<unknown>>(new FormControl<unknown>(null));
  readonly valueExpr = input('code');
  readonly displayExpr = input('description');
  readonly vReadOnly = input(false);
  readonly label = input('State');
  readonly includeProvinces = input(false);
  readonly renderRequiredLabel = input(false);
  readonly searchExpr = input<readonly string[]>(['code']);
  readonly searchMode = input<'contains' | 'startswith' | 'equals'>('startswith');
  readonly forceDisabled = input(false);
  readonly placeholder = input<string>();

  readonly dataFieldChange = output<unknown>();
  /** Emits only where several states can be chosen. */
  readonly focusOut = output<unknown>();

  protected readonly states = signal<readonly State[]>(usaStates);

  /** Reads `includeProvinces` once. */
  ngOnInit(): void {
    if (!this.includeProvinces()) return;
    const all = [...usaStates, ...provinces];
    this.states.set(all.toSorted((a, b) => a.description.localeCompare(b.description)));
  }
}
