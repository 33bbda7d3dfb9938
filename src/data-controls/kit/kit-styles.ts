import { Component, ViewEncapsulation } from '@angular/core';

/** An empty component whose style sheet is that of all data controls. */
@Component({
  selector: 'kpt-kit-styles',
  template: '',
  styleUrls: ['./kit.css', './grid/grid.css'],
  encapsulation: ViewEncapsulation.None,
})
export class KitStyles {}
