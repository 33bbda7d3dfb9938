import type { Type } from '@angular/core';
import type { EditorPart } from './editor-part';
import { AutocompletePart } from './kinds/autocomplete-part';
import { CheckBoxGroupPart } from './kinds/check-box-group-part';
import { CheckBoxPart } from './kinds/check-box-part';
import { DateBoxPart } from './kinds/date-box-part';
import { DropDownBoxPart } from './kinds/drop-down-box-part';
import { FileUploaderPart } from './kinds/file-uploader-part';
import { HtmlEditorPart } from './kinds/html-editor-part';
import { ListPart } from './kinds/list-part';
import { NumberBoxPart } from './kinds/number-box-part';
import { RadioGroupPart } from './kinds/radio-group-part';
import { SelectBoxPart } from './kinds/select-box-part';
import { SliderPart } from './kinds/slider-part';
import { SwitchPart } from './kinds/switch-part';
import { TagBoxPart } from './kinds/tag-box-part';
import { TextAreaPart } from './kinds/text-area-part';
import { TextBoxPart } from './kinds/text-box-part';
import { TreeViewPart } from './kinds/tree-view-part';

/** The component that `kpt-editor` draws for each `editorType`. */
export const editorKinds: Readonly<Record<string, Type<EditorPart> | undefined>> = {
  'dx-html-editor': HtmlEditorPart,
  'dx-text-box': TextBoxPart,
  'dx-password': TextBoxPart,
  'dx-text-area': TextAreaPart,
  'dx-check-box': CheckBoxPart,
  'dx-number-box': NumberBoxPart,
  'dx-date-box': DateBoxPart,
  'dx-slider': SliderPart,
  'dx-switch': SwitchPart,
  'dx-file-uploader': FileUploaderPart,
  'dx-lookup': SelectBoxPart,
  'dx-select-box': SelectBoxPart,
  'dx-radio-group': RadioGroupPart,
  'dx-autocomplete': AutocompletePart,
  'dx-tree-view': TreeViewPart,
  'dx-tag-box': TagBoxPart,
  'dx-list': ListPart,
  'dx-check-box-group': CheckBoxGroupPart,
  'dx-drop-down-box': DropDownBoxPart,
};

/** All kinds, for templates that place one without the frame. */
export const editorParts = [
  AutocompletePart,
  CheckBoxGroupPart,
  CheckBoxPart,
  DateBoxPart,
  DropDownBoxPart,
  FileUploaderPart,
  HtmlEditorPart,
  ListPart,
  NumberBoxPart,
  RadioGroupPart,
  SelectBoxPart,
  SliderPart,
  SwitchPart,
  TagBoxPart,
  TextAreaPart,
  TextBoxPart,
  TreeViewPart,
];
