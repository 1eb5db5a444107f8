import { Component, inject, input, signal, type OnInit } from '@angular/core';
import { nothingIfUnread } from '@core/http/read-reply';
import { SelectBox } from '@framework/fields/choice/select-box';
import { ControlInput } from '@framework/fields/field-input';
import { itemText } from '@framework/fields/field-values';
import { asText } from '@framework/values/texts';
import { UnreadList } from '@framework/screens/unread-list';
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
      [heldText]="itemText(controller().value, textOf)"
      [marks]="{ showHelpText: !!helpText(), helpText: helpText() }"
    />
    @if (!tasks() && controller().enabled) {
      <unread-list (again)="load()" />
    }
  `,
})
export class TaskSelect extends ControlInput implements OnInit {
  readonly cadNre = input.required<string>();
  readonly helpText = input('', { transform: asText });
  /** Has no effect, but the templates of an organisation's own screens may set it. */
  readonly defaultValue = input<unknown>();

  /** `undefined` if the tasks could not be loaded. */
  protected readonly tasks = signal<TaskRecord[] | undefined>([]);
  protected readonly textOf = ({ CODE, FULL_DESC }: TaskRecord) =>
    [CODE, FULL_DESC].filter(Boolean).join(' - ');
  protected readonly itemText = itemText;
  protected readonly same = (task: TaskRecord, value: TaskRecord) => task.ID === value.ID;

  readonly #service = inject(TasksService);

  ngOnInit(): void {
    void this.load();
  }

  protected async load(): Promise<void> {
    this.tasks.set([]);
    this.tasks.set(await this.#service.getTasks(this.cadNre()).catch(nothingIfUnread));
  }
}
