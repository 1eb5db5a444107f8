import { Component, inject, input, signal, type OnInit } from '@angular/core';
import { nothingIfUnread } from '@core/http/read-reply';
import { SelectBox } from '@framework/fields/choice/select-box';
import { ControlInput } from '@framework/fields/field-input';
import { asText } from '@framework/values/texts';
import { UnreadList } from '@framework/screens/unread-list';
import { propose } from '@framework/view-config/proposals';
import type { TaskRecord } from './task-request';
import { TasksService } from './tasks-service';

@Component({
  selector: 'task-select',
  imports: [SelectBox, UnreadList],
  template: `
    <kel-select-box
      [id]="id()"
      [controller]="controller()"
      [label]="label()"
      [required]="required()"
      [items]="tasks()"
      [showFunction]="textOf"
      [compareFunction]="same"
      [marks]="{ showHelpText: !!helpText(), helpText: helpText() }"
    />
    @if (!tasks()) {
      <unread-list (again)="load()" />
    }
  `,
})
export class TaskSelect extends ControlInput implements OnInit {
  readonly cadNre = input.required<string>();
  readonly helpText = input('', { transform: asText });
  /** Accepted, without effect. */
  readonly defaultValue = input<unknown>();

  /** Nothing when they could not be read. */
  protected readonly tasks = signal<TaskRecord[] | undefined>([]);
  protected readonly textOf = ({ CODE, FULL_DESC }: TaskRecord) =>
    [CODE, FULL_DESC].filter(Boolean).join(' - ');
  protected readonly same = (task: TaskRecord, value: TaskRecord) => task.ID === value.ID;

  readonly #service = inject(TasksService);

  ngOnInit(): void {
    void this.load();
  }

  protected async load(): Promise<void> {
    this.tasks.set([]);
    const tasks = await this.#service.getTasks(this.cadNre()).catch(nothingIfUnread);
    this.tasks.set(tasks);
    // Where nobody may choose, an only task is taken.
    if (tasks?.length === 1 && this.controller().disabled) propose(this.controller(), tasks[0]);
  }
}
