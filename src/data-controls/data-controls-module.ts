import { createComponent, EnvironmentInjector, inject, NgModule } from '@angular/core';
import { CustomElementRegistryService } from './custom-element-registry-service';
import { ButtonComponent } from './kit/button-component';
import { DialogComponent } from './kit/dialog-component';
import { EditorComponent } from './kit/editor/editor-component';
import { editorParts } from './kit/editor/editor-kinds';
import { KitStyles } from './kit/kit-styles';
import { PopupDirective } from './kit/popup-directive';
import { registeredComponents } from './registered-components';

/** The components that Angular pages can place in their templates. */
const kit = [ButtonComponent, DialogComponent, EditorComponent, editorParts, PopupDirective];

/** Editors, lists, dialogs and a grid for desktop pages. Creating this module defines their tags on the whole page. */
@NgModule({ imports: kit, exports: kit })
export class DataControlsModule {
  constructor() {
    createComponent(KitStyles, { environmentInjector: inject(EnvironmentInjector) });
    inject(CustomElementRegistryService).registerComponents(registeredComponents);
  }
}
