import { Component, ViewEncapsulation } from '@angular/core';

/** Brings the theme's rules for `.event` and for selectable cells, which the first load does without. */
@Component({
  selector: 'kel-event-styles',
  template: '',
  styleUrl: './event-styles.scss',
  encapsulation: ViewEncapsulation.None,
  host: { hidden: '' },
})
export class EventStyles {}
