import { inject, Injectable } from '@angular/core';
import type { ApiResponse } from '@core/http/api-response';
import { readFirst, readRows, type ServerRow } from '@core/http/read-reply';
import { itemsOf } from '@framework/fields/field-values';
import { fieldOf } from '@framework/values/field-of';
import { RequestCalls } from '../frame/request-calls';
import type { QualifierRecord, QualifierValue, TaskRecord, TaskRequest } from './task-request';

@Injectable()
export class TasksService {
  readonly #calls = inject(RequestCalls);

  setTarefas(request: TaskRequest): Promise<ApiResponse> {
    return this.#calls.post('pay_tg_tsk_json.set_tasks', request.toData(this.#calls.employee()));
  }

  getTasks(employee: string): Promise<TaskRecord[]> {
    return readRows(this.#read('get_pay_tg_tsk_tasks', { pv_cad_nre: employee }), 'TASKS');
  }

  getQualificadores(taskId: string): Promise<QualifierRecord[]> {
    return readRows(this.#read('get_qualifiers', { pn_task_id: taskId }), 'QUAL');
  }

  /** `start` and `end` are days in the installation's date format. */
  getRegistosQualificadores(
    groupTypeId: string,
    fatherId: string,
    qualifierId: string,
    employee: string,
    start: string,
    end: string,
  ): Promise<QualifierValue[]> {
    const reply = this.#read('get_qual_registers', {
      pv_struct_groups_types_id: groupTypeId,
      pv_group_father_id: fatherId,
      pv_qual_id: qualifierId,
      pv_cad_nre: employee,
      pv_dt_start: start,
      pv_dt_end: end,
    });
    return readRows(reply, 'VALUES');
  }

  #read(procedure: string, params: Record<string, string | number>) {
    return this.#calls.read(`pay_tg_tsk_json.${procedure}`, params);
  }

  // Public API: organisations' own screens use these.

  getTarefas(employee: string, year: string | number): Promise<ServerRow[]> {
    return readRows(
      this.#read('get_task_regs', { pv_cad_nre: employee, pv_year: year }),
      'REGISTERS',
    );
  }

  getTarefasById(employee: string, year: string | number, taskId: string): Promise<ServerRow> {
    const params = { pv_cad_nre: employee, pv_year: year, pv_task_id: taskId };
    return readFirst(this.#read('get_task_regs_by_task_id', params));
  }

  /** Reads a reply that has not been converted by `HttpApiService`. */
  handlePostResponse(reply: ServerRow): { status: unknown; texto: string; id?: unknown } {
    if (reply['data']) {
      const result = fieldOf(reply['data'], 'result');
      return { status: result, texto: `result:${result}` };
    }
    const texts = itemsOf(reply['mensagem'] ?? reply['errors']);
    return {
      status: reply['status'] ?? reply['success'],
      texto: texts.map((text) => `${text}\r\n`).join(''),
      id: reply['id'],
    };
  }
}
