import { Component, input } from '@angular/core';
import { ReactiveFormsModule, type FormGroup } from '@angular/forms';
import { ViewField } from '@framework/fields/view-field/view-field';
import { injectScreenFields } from '@framework/records/record-screen';
import { UnreadList } from '@framework/screens/unread-list';
import { RequestField } from '../frame/request-row';
import type { ExtraWorkForm } from './extra-work-form';
import { ExtraworkReasonSelect } from './extra-work-selects';

/** When the work was done and why: the fields that extra work and the hour bank both have. */
@Component({
  selector: 'work-and-reason',
  imports: [ExtraworkReasonSelect, ReactiveFormsModule, RequestField, UnreadList, ViewField],
  templateUrl: './work-and-reason.html',
  styleUrl: './work-and-reason.scss',
})
export class WorkAndReason {
  readonly form = input.required<ExtraWorkForm>();
  readonly group = input.required<FormGroup>();
  readonly defaultType = input.required<string>();

  protected readonly fields = injectScreenFields();
}
