import { NgTemplateOutlet } from '@angular/common';
import { Component, input, type TemplateRef } from '@angular/core';
import { MatDivider } from '@angular/material/divider';
import { Reloadable } from '../reloadable';

@Component({
  selector: 'kel-right-side-nav',
  imports: [NgTemplateOutlet, MatDivider],
  template: `
    <div class="scroll-pane">
      @if (loaded()) {
        @for (widget of widgets(); track widget) {
          <ng-container [ngTemplateOutlet]="widget" />
          <mat-divider />
        }
      }
    </div>
  `,
  styles: `
    .scroll-pane {
      display: flex;
      flex-direction: column;
      height: 100%;
      overflow-y: auto;
    }
  `,
})
export class KelRightSideNav extends Reloadable {
  readonly widgets = input<TemplateRef<unknown>[]>([]);
}
