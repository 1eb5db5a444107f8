import { Component, ViewEncapsulation } from '@angular/core';

/**
 * Adds the theme's styles for `.event` and selectable cells. The global styles lack them, to keep the
 * first load small.
 */
@Component({
  selector: 'kel-event-styles',
  template: '',
  styleUrl: './event-styles.scss',
  encapsulation: ViewEncapsulation.None,
  host: { hidden: '' },
})
export class EventStyles {}
