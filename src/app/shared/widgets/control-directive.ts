import { Directive } from '@angular/core';
import { FormControlDirective, NgControl } from '@angular/forms';

/** Lets a widget take its form control as the input `control`. */
@Directive({ providers: [{ provide: NgControl, useExisting: ControlDirective }] })
export class ControlDirective extends FormControlDirective {}
