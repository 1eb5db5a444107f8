import { Component } from '@angular/core';
import { namedAlike, type CardLayout } from './card-layout';
import { RequestCard, RequestCardBase } from './request-card';

/** One session of a training action. */
@Component({
  selector: 'formacao-card',
  imports: [RequestCard],
  template: '<request-card [of]="this" />',
})
export class FormacaoCard extends RequestCardBase {
  layout(): CardLayout {
    return {
      icon: 'school',
      title: 'NAME',
      subtitle: 'DESCRIPTION',
      fields: namedAlike(
        'ID_FORMER_ENT',
        'OCCURRENCES',
        'ID_FORMER',
        'ID_ACTION_SCHEDULE',
        'START_HOUR',
        'END_HOUR',
        'DURATION',
        'SUMMARY',
      ),
    };
  }
}
