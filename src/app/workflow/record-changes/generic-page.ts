import { Component, computed, inject, type OnInit } from '@angular/core';
import { ownTexts } from '@core/config/own-texts';
import { RecordCards } from '@framework/records/record-cards';
import { WorkflowService } from '@shell/workflow/workflow-service';
import { detailKeyOf } from '../approval/workflow-detail-base';
import { ChangeCard, type FieldChange } from './change-card';

const placeholder = (...[title, subtitle, oldLabel, newLabel, value]: string[]): FieldChange => ({
  title,
  subtitle,
  oldLabel,
  newLabel,
  oldValue: value,
  newValue: value,
});

/** The layout of a list of changes, with placeholders. No kind of request leads here. */
@Component({
  selector: 'detalhe-generico',
  imports: [ChangeCard, RecordCards],
  template: `
    <record-cards [empty]="false">
      @for (change of changes(); track $index) {
        <change-card [change]="change" />
      }
    </record-cards>
  `,
})
export class GenericApprovalDetail implements OnInit {
  readonly #workflow = inject(WorkflowService);
  readonly #change = ownTexts({
    pt: placeholder('Nome do Campo', 'Edição', 'Valor Antigo', 'Valor Editado', 'Valor'),
    en: placeholder('Field name', 'Change', 'Old value', 'Changed value', 'Value'),
  });

  activityId?: string;
  protected readonly changes = computed(() => Array.from({ length: 16 }, () => this.#change()));

  ngOnInit(): void {
    const activity = this.#workflow.getSelectedActivity();
    if (!activity) return;
    void this.#workflow
      .getDetalhesEspecificos(detailKeyOf(activity))
      .then((key) => (this.activityId = key));
  }
}
