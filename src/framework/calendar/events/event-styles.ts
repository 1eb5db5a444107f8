import { Component, ViewEncapsulation } from '@angular/core';

/** Adds the theme's styles for `.event` and selectable cells. The global styles lack them. */
@Component({
  selector: 'kel-event-styles',
  template: '',
  styleUrl: './event-styles.scss',
  encapsulation: ViewEncapsulation.None,
  host: { hidden: '' },
})
export class EventStyles {}
