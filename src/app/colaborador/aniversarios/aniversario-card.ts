import { Component } from '@angular/core';
import { UserAvatar } from '@core/auth/user-avatar';
import { RecordScreen } from '@framework/records/record-screen';
import { RecordValue } from '@framework/records/record-value';
import { ReadCardBase } from '@framework/screens/bases/read-card-base';
import type { Birthday } from './birthday';

@Component({
  selector: 'app-aniversario-card',
  imports: [RecordScreen, RecordValue, UserAvatar],
  template: `
    <kel-user-avatar [photoUrl]="content().fotoUrl" />
    <div [recordScreen]="this">
      <record-value key="nome" />
      <record-value key="data" />
    </div>
  `,
  styles: `
    :host {
      --size: 72px;

      display: grid;
      grid-template-columns: auto minmax(0, 1fr);
      column-gap: var(--kel-space-4);
      padding-bottom: calc(var(--kel-card-padding) - var(--kel-space-4));
    }
  `,
  host: { class: 'kel-card', role: 'article', '[attr.aria-label]': 'content().nome' },
})
export class AniversarioCard extends ReadCardBase<Birthday> {}
