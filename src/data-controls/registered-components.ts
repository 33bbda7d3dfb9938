import type { Type } from '@angular/core';
import { AddNewButtonComponent } from './buttons/add-new-button-component';
import { ButtonLinkComponent } from './buttons/button-link-component';
import { IconButtonComponent } from './buttons/icon-button-component';
import { SimpleLoadingButtonComponent } from './buttons/simple-loading-button-component';
import { DataGridComponent } from './data-grid/data-grid-component';
import { GridActionsComponent } from './data-grid/grid-actions-component';
import { AlertDialogComponent } from './dialogs/alert-dialog-component';
import { ConfirmDialogComponent } from './dialogs/confirm-dialog-component';
import { EditorComponent } from './kit/editor/editor-component';
import { InfoButtonComponent } from './kit/info-button-component';
import { LoadingFullscreenComponent } from './loading/loading-fullscreen-component';
import { LoadingIndicatorComponent } from './loading/loading-indicator-component';
import { LoadingPageComponent } from './loading/loading-page-component';
import { ProgressBarComponent } from './loading/progress-bar-component';
import { PhoneEditorComponent } from './masked/phone-editor-component';
import { SsnEditorComponent } from './masked/ssn-editor-component';
import { TaxIdEditorComponent } from './masked/tax-id-editor-component';
import { ZipcodeEditorComponent } from './masked/zipcode-editor-component';
import { PlainTextComponent } from './plain-text/plain-text-component';
import { PlainTextNumberComponent } from './plain-text/plain-text-number-component';
import { PlainTextareaComponent } from './plain-text/plain-textarea-component';
import { PlainTextboxComponent } from './plain-text/plain-textbox-component';
import { ReadonlyComponent } from './plain-text/readonly-component';
import { CheckboxListComponent } from './selection/checkbox-list-component';
import { ExternalFeatureFlagAccessComponent } from './selection/external-feature-flag-access-component';
import { PickListComponent } from './selection/pick-list-component';
import { SelectBoxComponent } from './selection/select-box-component';
import { TimeZoneSelectComponent } from './selection/time-zone-select-component';
import { UsaStateSelectComponent } from './selection/usa-state-select-component';

/**
 * The component behind each tag that scripts may place on three of the app's own sign-in pages. No tag may equal a
 * component's selector: the browser would create such a component twice inside others.
 */
export const registeredComponents: Readonly<Record<string, Type<unknown>>> = {
  'tarnel-editor': EditorComponent,
  'tarnel-info-button': InfoButtonComponent,
  'tarnel-phone-editor': PhoneEditorComponent,
  'tarnel-ssn-editor': SsnEditorComponent,
  'tarnel-tax-id-editor': TaxIdEditorComponent,
  'tarnel-zipcode-editor': ZipcodeEditorComponent,
  'tarnel-plain-text': PlainTextComponent,
  'tarnel-plain-textbox': PlainTextboxComponent,
  'tarnel-plain-text-number': PlainTextNumberComponent,
  'tarnel-plain-textarea': PlainTextareaComponent,
  'tarnel-readonly': ReadonlyComponent,
  'tarnel-checkbox-list': CheckboxListComponent,
  'tarnel-external-feature-flag-access': ExternalFeatureFlagAccessComponent,
  'tarnel-pick-list': PickListComponent,
  'tarnel-select-box': SelectBoxComponent,
  'tarnel-time-zone-select': TimeZoneSelectComponent,
  'tarnel-usa-state-select': UsaStateSelectComponent,
  'tarnel-data-grid': DataGridComponent,
  'tarnel-grid-actions': GridActionsComponent,
  'tarnel-alert-dialog': AlertDialogComponent,
  'tarnel-confirm-dialog': ConfirmDialogComponent,
  'tarnel-add-new-button': AddNewButtonComponent,
  'tarnel-button-link': ButtonLinkComponent,
  'tarnel-icon-button': IconButtonComponent,
  'tarnel-simple-loading-button': SimpleLoadingButtonComponent,
  'tarnel-loading': LoadingIndicatorComponent,
  'tarnel-loading-fullscreen': LoadingFullscreenComponent,
  'tarnel-loading-page': LoadingPageComponent,
  'tarnel-progress-bar': ProgressBarComponent,
};
