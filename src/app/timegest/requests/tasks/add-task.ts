import { Component, inject } from '@angular/core';
import type { FormGroup } from '@angular/forms';
import { SelectBox } from '@framework/fields/choice/select-box';
import { requireDescription } from '@framework/records/require-description';
import { operationOf } from '@framework/screens/bases/call-service';
import { noneIfRefused } from '@framework/screens/bases/form-reads';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import { UnreadList } from '@framework/screens/unread-list';
import { RequestDocuments } from '../frame/request-documents';
import { RequestForm } from '../frame/request-form';
import { ROW_PIECES } from '../frame/request-row';
import { maskedDay, type Period } from '../frame/request-rows';
import {
  TaskQualifierField,
  TaskRequest,
  TaskRequestItem,
  type QualifierRecord,
  type QualifierValue,
} from './task-request';
import { TaskSelect } from './task-select';
import { TasksService } from './tasks-service';

@Component({
  selector: 'add-task',
  imports: [RequestDocuments, ROW_PIECES, SelectBox, TaskSelect, UnreadList],
  templateUrl: './add-task.html',
})
export class AddTask extends RequestForm<TaskRequestItem, TaskRequest> {
  override service = inject(TasksService);
  override updateFunc = operationOf(this.service, 'setTarefas');

  protected readonly listKey = 'eventos';
  protected readonly valueText = (value: QualifierValue) => value.VALUE;
  protected readonly sameValue = (a: QualifierValue, b: QualifierValue) => a.ID === b.ID;

  constructor() {
    super();
    this.viewName.set('FenwaGestaoTempo_addTask');
  }

  protected rowFor({ dataInicio, dataFim, horaInicio, horaFim }: Period): TaskRequestItem {
    return new TaskRequestItem('', dataInicio, dataFim, horaInicio, horaFim);
  }

  protected requestOf(rows: TaskRequestItem[]): TaskRequest {
    return new TaskRequest(rows);
  }

  protected override setUpRules(row: FormGroup): void {
    this.whenChanged(row, 'tarefas', () => row.get('qualificadores')?.setValue([]));
    const valueOf = (key: string): unknown => row.get(key)?.value;
    this.reads.follow(row, {
      owner: row,
      target: row,
      name: this.labelText('tarefas'),
      about: () => {
        const taskId = asText(fieldOf(valueOf('tarefas'), 'ID'));
        return (
          taskId && [taskId, ...['dataInicio', 'dataFim'].map((key) => maskedDay(valueOf(key)))]
        );
      },
      read: ([taskId]) => this.service.getQualificadores(taskId).catch(noneIfRefused),
      use: (qualifiers) => this.#offerQualifiers(row, qualifiers),
    });
  }

  protected override finishRow(row: FormGroup): void {
    requireDescription(this, row);
    this.takeOnly(row, 'tarefas', () => this.service.getTasks(this.employee));
  }

  /** The qualifiers to show. There are none until the values of all of them have loaded. */
  protected qualifiersOf(row: FormGroup): TaskQualifierField[] {
    const fields = this.#fieldsOf(row);
    return fields.every((field) => field.valores()) ? fields : [];
  }

  /** Keeps the user's choice and the values above it, and resets all qualifiers below it. */
  protected choose(row: FormGroup, chosen: TaskQualifierField): void {
    for (const field of this.#fieldsOf(row)) {
      if (chosen.isBelow(field)) field.userChoiceId = field.chosenId();
      else if (field.isBelow(chosen)) {
        field.userChoiceId = field.parentValueId = undefined;
        field.valores.set([]);
      }
    }
    this.#readBelow(row, chosen);
  }

  /**
   * Loads the values of the qualifiers directly below `parent`. If the parent's value has not
   * changed, skips those that already have theirs.
   */
  #readBelow(row: FormGroup, parent: TaskQualifierField, hasChanged = true): void {
    for (const field of this.#fieldsOf(row)) {
      if (field.parent !== parent || !(hasChanged || field.parentValueId === undefined)) continue;
      field.parentValueId = parent.chosenId();
      // The previous values belong to the parent's previous choice.
      field.valores.update((values) => values && []);
      this.#readValues(row, field);
    }
  }

  #fieldsOf(row: FormGroup): TaskQualifierField[] {
    return row.get('qualificadores')?.value || [];
  }

  #offerQualifiers(row: FormGroup, qualifiers: QualifierRecord[]): void {
    const former = this.#fieldsOf(row);
    const fields = qualifiers.map(
      (qualifier, index) =>
        former.find(({ qualificador }) => qualificador.ID === qualifier.ID) ??
        new TaskQualifierField(qualifier, undefined, index),
    );
    row.get('qualificadores')?.setValue(fields);
    for (const field of fields) {
      if (!this.isEditable('qualificadores')) field.controller.disable();
      const parentId = asText(field.qualificador.PARENT_ID);
      field.parent = fields.find(
        (one) => asText(one.qualificador.ID) === parentId && !one.isBelow(field),
      );
      // The reply also names the parent's value, so this field's list can load at once. But if the
      // qualifiers are hidden, the parent may get another value, so wait for the parent's list.
      if (field.parent && !this.isViewVisible('qualificadores')) field.parentValueId = undefined;
      if (!field.parent || field.parentValueId !== undefined) this.#readValues(row, field);
    }
  }

  #readValues(row: FormGroup, field: TaskQualifierField): void {
    const { ID, LABEL, STRUCT_GROUPS_TYPES_ID } = field.qualificador;
    const isHidden = !this.isViewVisible('qualificadores');
    const read = async () =>
      isHidden && field.parent && !field.parentValueId
        ? []
        : this.service
            .getRegistosQualificadores(
              asText(STRUCT_GROUPS_TYPES_ID),
              asText(field.parentValueId),
              asText(ID),
              this.employee,
              maskedDay(row.get('dataInicio')?.value),
              maskedDay(row.get('dataFim')?.value),
            )
            .catch(noneIfRefused);
    this.reads.ask({ owner: row, target: field, name: asText(LABEL) }, read, (values) => {
      const [former, isFirst] = [field.chosenId(), !field.valores()];
      // If the qualifiers are hidden, the user could not see which of several values was chosen.
      const mayTake = !isHidden || values.length === 1;
      field.offer(mayTake ? values : []);
      this.#readBelow(row, field, !isFirst && former !== field.chosenId());
    });
  }
}
