import { Component, inject } from '@angular/core';
import { MAT_DIALOG_DATA, MatDialogRef } from '@angular/material/dialog';
import { HttpApiService } from '@core/http/http-api-service';
import { DialogFrame } from '@framework/screens/dialogs/dialog-frame';
import { fieldRule } from '@framework/view-config/field-rule';
import type { ViewConfig } from '@framework/view-config/view-config';
import type { WorkflowUser } from '@shell/workflow/workflow-records';
import { UserLine } from './user-line';

export interface UserListDialogData {
  mode: 'EDIT';
  Assigns: WorkflowUser[];
  viewConfig?: ViewConfig;
  /** The key of the title's label, by default `labelAtribuido`. */
  titleKey?: string;
}

@Component({
  selector: 'userList-dialog',
  imports: [DialogFrame, UserLine],
  template: `
    <dialog-frame
      kind="question"
      [heading]="getLabel(data.titleKey ?? 'labelAtribuido')"
      [cancelLabel]="getLabel('closeBtn')"
      (cancelled)="dialogRef.close()"
    >
      <div role="list">
        @for (user of data.Assigns; track $index) {
          <user-line
            role="listitem"
            [photo]="getFoto(user.photoUrl)"
            [name]="user.UserName"
            [key]="user.UserKey"
          />
        }
      </div>
    </dialog-frame>
  `,
  styles: 'div { display: grid; gap: var(--kel-space-2) }',
})
export class UserListDialog {
  readonly #server = inject(HttpApiService).getHttpServer();
  protected readonly data = inject<UserListDialogData>(MAT_DIALOG_DATA);
  protected readonly dialogRef = inject(MatDialogRef);

  getFoto(path?: string): string {
    return path ? this.#server + path : '';
  }

  getLabel(key: string): string {
    return fieldRule(this.data.viewConfig, 'view', key)?.label ?? '';
  }
}
