/*
 * Holds the settings of `kpt-editor` as signal inputs with their defaults, and has no logic of its
 * own. The directive is abstract, so a component gets the inputs by extending it. Many names recur
 * as inputs of the parts, such as `searchExpr` and `popupWidth` in `ChoicePart`, with the default
 * repeated there; since parts are bound by name, a rename has to be made on both sides. No input
 * has a transform, so text from an attribute arrives as a string.
 */
import { Directive, input, model, type TemplateRef } from '@angular/core';
import { type AbstractControl, FormControl } from '@angular/forms';
import type { Attributes } from '../attributes-directive';
import type { ByKey, Load } from '../data-source';
import type { DropDownOptions } from '../popup-directive';
import type { EditorType } from './editor-type';

export interface InfoButtonConfiguration {
  title?: string;
  dialogTitle?: string;
  dialogHtmlText?: string;
  iconClass?: string;
  width?: number;
}

type Size = string | number;
type DateLike = Date | string | number;
type Template = TemplateRef<unknown> | null;

/** All that a host can set on `kpt-editor`, as a property or as text in an attribute. */
@Directive()
export abstract class EditorSettings {
  // ---------- binding ----------
  readonly control = input<AbstractControl<unknown>>(new FormControl<unknown>(null));
  /** A second control whose errors are shown, such as the group around `control`. */
  readonly validatedControl = input<AbstractControl<unknown>>();
  /**
   * Picks the component through `editorKinds`, where types can share one: 'dx-lookup' and
   * 'dx-select-box' both give `SelectBoxPart`. A type without an entry there gives undefined, so a
   * new type needs its entry as well.
   */
  readonly editorType = input<EditorType>();
  readonly defaultValue = input<unknown>();
  readonly emitObject = input(false);
  readonly emitOnInit = input(false);
  readonly tag = input<unknown>('');
  /**
   * A model rather than an input, so the editor can write it too and a two-way binding hears of
   * the change. `EditorPart` takes its own `valid` as a plain input and can't write it.
   */
  readonly valid = model(true);

  // ---------- frame ----------
  readonly label = input('');
  readonly boldLabel = input(false);
  readonly renderLabel = input(true);
  readonly renderRequiredLabel = input(false);
  readonly subLabel = input<string>();
  readonly tooltip = input('');
  readonly labelMode = input<'static' | 'floating' | 'hidden' | 'outside'>('static');
  readonly infoButtonConfiguration = input<InfoButtonConfiguration>();
  readonly customClass = input('');
  readonly controlClass = input('');
  readonly showErrorMessage = input(true);
  readonly checkValidOnInit = input(true);
  /** "auto" means "bottom". */
  readonly validationMessagePosition = input<'auto' | 'bottom' | 'top' | 'left' | 'right'>('auto');
  /** "always" keeps a line free for the message. */
  readonly validationMessageMode = input<'auto' | 'always'>('auto');

  // ---------- every kind ----------
  readonly hint = input('');
  readonly placeholder = input<string>();
  /**
   * `EditorPart` calls its inputs `readOnly` and `disabled`, so this one and `forceDisabled` don't
   * match them by name and need to be passed on explicitly.
   */
  readonly vReadOnly = input(false);
  readonly forceDisabled = input(false);
  readonly visible = input(true);
  readonly width = input<Size>();
  readonly height = input<Size>();
  readonly stylingMode = input<'outlined' | 'filled' | 'underlined'>('outlined');
  readonly elementAttr = input<Attributes>({});
  /**
   * `ChoicePart` spreads its input of this name after its own aria attributes, so an `aria-label`
   * given there replaces the one made from `label`.
   */
  readonly inputAttr = input<Attributes>({});
  readonly focusOnInit = input(false);

  // ---------- text ----------
  readonly mode = input('text');
  readonly valueChangeEvent = input('input keyup');
  readonly mask = input<string | null>(null);
  readonly maskRules = input<Readonly<Record<string, RegExp | string>>>();
  readonly maskChar = input('_');
  readonly maskInvalidMessage = input<string>();
  readonly useMaskedValue = input(true);
  readonly maxLength = input<number | null>(null);
  readonly trimTextBox = input(true);
  readonly autoResizeEnabled = input(false);
  /**
   * For `fitWidth`, a `maxWidth` outranks `containerElement`, which counts only while `maxWidth`
   * is undefined. With neither, the limit is 0, which means no limit.
   */
  readonly maxWidth = input<Size>();
  readonly containerElement = input<HTMLElement>();
  /**
   * Pixels that `fitWidth` keeps free inside the container: a `clientWidth` of 300 with 10px
   * padding on each side and a space of 40 leaves 300 - 20 - 40 = 240.
   */
  readonly containerSpace = input(0);
  readonly minHeight = input<Size>();
  readonly maxHeight = input<Size>();

  // ---------- numbers ----------
  readonly min = input<number | string>();
  readonly max = input<number | string>();
  readonly step = input<number | string>(1);
  readonly showSpinButtons = input(true);
  readonly format = input<Intl.NumberFormatOptions | ((value: number) => string) | null>(null);
  readonly nullIfEmpty = input(false);
  readonly sliderStep = input<number | string>();
  readonly showRange = input(true);
  readonly sliderExtraInfo = input(false);
  readonly formatSliderLabel = input<(value: number) => string>();

  // ---------- dates ----------
  readonly type = input<'date' | 'datetime' | 'time'>('date');
  readonly minDate = input<DateLike>();
  readonly maxDate = input<DateLike>();
  readonly dateRange = input<{ min?: DateLike; max?: DateLike }>();
  readonly dateOutputFormat = input<string>();
  readonly dateBoxDisplayFormat = input<string>();
  readonly dateBoxApplyValueMode = input<'useButtons' | 'instantly'>('useButtons');
  readonly datePickerType = input<'calendar' | 'list' | 'native' | 'rollers'>('calendar');
  readonly openOnFieldClick = input(false);
  readonly showClearButton = input(false);

  // ---------- switch and check box ----------
  readonly switchedOnText = input('Yes');
  readonly switchedOffText = input('No');
  readonly formatCheckBoxLikeOtherEditors = input(false);

  // ---------- HTML editor ----------
  readonly marker = input('@');
  readonly mentionDataSource = input<readonly unknown[]>();

  // ---------- files ----------
  readonly multiple = input(false);
  readonly acceptFileExtensions = input('*');
  readonly allowedFileExtensions = input<readonly string[]>();
  readonly maxFileSize = input<number | string>();
  readonly minFileSize = input<number | string>();
  readonly uploadMode = input<'instantly' | 'useButtons' | 'useForm'>('useForm');
  readonly invalidFileExtensionMessage = input('');
  readonly invalidMaxFileSizeMessage = input('');
  readonly invalidMinFileSizeMessage = input('');

  // ---------- data ----------
  readonly dataSource = input<readonly unknown[]>();
  readonly items = input<readonly unknown[]>();
  /**
   * 'this' makes the item itself the value. `findChosen` reads plain property names only and gives
   * undefined for a path with a dot. With 'id', a value of [3, 1] and items with the ids 1, 2 and
   * 3, it returns items 1 and 3, in the order of the source.
   */
  readonly valueExpr = input('key');
  readonly displayExpr = input<string | ((item: unknown) => string)>('name');
  readonly sortExpr = input<string>('name');
  readonly dataSourceSorted = input(true);
  readonly titleExpr = input<string>();
  /**
   * `ChoicePart` replaces 'this' by its `textField()` and uses other entries as they are. A single
   * string works like a list of one.
   */
  readonly searchExpr = input<readonly string[] | string>(['this']);
  readonly searchMode = input<'contains' | 'startswith' | 'equals'>('contains');
  /** In milliseconds. */
  readonly searchTimeout = input<number | null>(null);
  readonly searchEnabled = input(true);
  /**
   * Shorter text isn't searched for: with 3, typing "ab" makes `ChoicePart` ask its source with a
   * null search, so the list is unfiltered rather than empty.
   */
  readonly minSearchLength = input(0);
  readonly pageSize = input<number | string>(25);
  readonly grouped = input(false);
  readonly groupBy = input('key');
  readonly usePreGroupedData = input(false);
  readonly useArrayStore = input(false);
  readonly customStoreLoad = input<Load | null>(null);
  readonly customStoreByKey = input<ByKey | null>(null);
  readonly isLoading = input(false);
  readonly noDataText = input('No data to display');

  // Drop-downs
  readonly dropdownOptions = input<DropDownOptions>();
  readonly acceptCustomValue = input(false);
  readonly selectorValueChangeEvent = input('change');
  readonly showDropDownButton = input(true);
  readonly openOnFieldClickNonDateBox = input(true);
  /**
   * Only a default for the popup: `ChoicePart` spreads `dropdownOptions` over it, so 400 here and
   * a `width` of 600 there give 600.
   */
  readonly popupWidth = input<Size>(400);
  readonly hideOnOutsideClick = input(false);
  readonly itemTemplate = input<Template>(null);
  readonly fieldTemplate = input<Template>(null);
  readonly groupTemplate = input<Template>(null);
  readonly tagTemplate = input<Template>(null);
  readonly itemTemplateClass = input('');

  // ---------- tag box ----------
  readonly applyValueMode = input<'useButtons' | 'instantly'>('useButtons');
  readonly maxDisplayedTags = input(10);
  readonly multiline = input(true);
  readonly selectAllMode = input<'allPages' | 'page'>('allPages');
  readonly showMultiTagOnly = input(false);
  readonly showSelectionControls = input(true);
  readonly tagBoxFocusOnValueChange = input(true);

  // ---------- choice ----------
  readonly radioGroupLayout = input<'horizontal' | 'vertical'>('horizontal');
  /**
   * A list that isn't empty makes `CheckBoxGroupPart` ignore `items` and the current value; each
   * entry's `value` then says whether its box starts ticked. Ticking doesn't change the entries
   * passed in, because the part replaces them in a list of its own.
   */
  readonly checkboxSources = input<readonly { text: string; value: unknown }[]>([]);

  // ---------- trees ----------
  readonly parentIdExpr = input('parentId');
  readonly displayInTreeviewExpr = input<string | ((item: unknown) => string)>('displayInTreeview');

  // ---------- list ----------
  readonly allowReordering = input(true);
  readonly allowDeletion = input(false);
  readonly itemDeleteMode = input('static');
  readonly activeStateEnabled = input(false);
  readonly listRtlEnabled = input(false);
  readonly reorderType = input<'object' | 'key'>('object');
}
