import { Component, ViewEncapsulation } from '@angular/core';

/** Brings the styles of all data controls to the page. */
@Component({
  selector: 'kpt-kit-styles',
  template: '',
  styleUrls: ['./kit.css', './grid/grid.css'],
  encapsulation: ViewEncapsulation.None,
})
export class KitStyles {}
