import { Component, inject } from '@angular/core';
import type { FormGroup } from '@angular/forms';
import { SelectBox } from '@framework/fields/choice/select-box';
import { requireDescription } from '@framework/records/require-description';
import { operationOf } from '@framework/screens/bases/call-service';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import { UnreadList } from '@framework/screens/unread-list';
import { RequestCalls } from '../frame/request-calls';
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
  protected readonly employee = inject(RequestCalls).employee();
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
    this.whenChanged(row, 'tarefas', () => {
      row.get('qualificadores')?.setValue([]);
      this.#loadQualifiers(row);
    });
    this.whenChanged(row, 'dataInicio', () => this.#loadQualifiers(row));
    this.whenChanged(row, 'dataFim', () => this.#loadQualifiers(row));
  }

  protected override finishRow(row: FormGroup): void {
    requireDescription(this, row);
  }

  protected qualifiersOf(row: FormGroup): TaskQualifierField[] {
    return row.get('qualificadores')?.value || [];
  }

  #loadQualifiers(row: FormGroup): void {
    const taskId = asText(fieldOf(row.get('tarefas')?.value, 'ID'));
    // With the former fields go the questions about them.
    this.reads.drop(row);
    if (!taskId) return;
    const read = () => this.#readFields(row, taskId);
    const question = { owner: row, target: row, name: this.labelText('tarefas') };
    this.reads.ask(question, read, (fields) => {
      for (const field of fields) {
        field.controller.valueChanges.subscribe(() => this.#reloadChildren(row, field, fields));
      }
      row.get('qualificadores')?.setValue(fields);
    });
  }

  async #readFields(row: FormGroup, taskId: string): Promise<TaskQualifierField[]> {
    const qualifiers = await this.service.getQualificadores(taskId);
    const fields = qualifiers.map(
      async (qualifier, index) =>
        new TaskQualifierField(
          qualifier,
          await this.#firstValues(row, qualifier, qualifiers),
          index,
        ),
    );
    return Promise.all(fields);
  }

  /** Those below the father that the server names, or else below the parent's own first value. */
  async #firstValues(
    row: FormGroup,
    qualifier: QualifierRecord,
    all: QualifierRecord[],
  ): Promise<QualifierValue[]> {
    const others = all.filter((one) => one !== qualifier);
    const parent = others.find(({ ID }) => asText(ID) === asText(qualifier.PARENT_ID));
    let father = asText(qualifier.group_father_id);
    if (!father && parent) {
      const [first] = await this.#firstValues(row, parent, others);
      father = asText(fieldOf(first, 'ID'));
    }
    return this.#readValues(row, qualifier, father);
  }

  /** Down the chain. No field is visited twice, even where qualifiers name each other as parent. */
  #reloadChildren(row: FormGroup, parent: TaskQualifierField, fields: TaskQualifierField[]): void {
    const others = fields.filter((field) => field !== parent);
    const parentId = asText(parent.qualificador.ID);
    for (const child of others.filter(
      ({ qualificador }) => asText(qualificador.PARENT_ID) === parentId,
    )) {
      const read = () => this.#readValues(row, child.qualificador, parent.chosenId());
      // Its values belong to the parent's former one.
      child.offer([]);
      const question = { owner: row, target: child, name: asText(child.qualificador.LABEL) };
      this.reads.ask(question, read, (values) => {
        child.offer(values);
        this.#reloadChildren(row, child, others);
      });
    }
  }

  #readValues(row: FormGroup, qualifier: QualifierRecord, fatherId: string) {
    return this.service.getRegistosQualificadores(
      asText(qualifier.STRUCT_GROUPS_TYPES_ID),
      fatherId,
      asText(qualifier.ID),
      this.employee,
      maskedDay(row.get('dataInicio')?.value),
      maskedDay(row.get('dataFim')?.value),
    );
  }
}
