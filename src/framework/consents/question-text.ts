import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { unescapeHtml } from '@framework/editor/html/html-references';
import { RichText } from '@framework/editor/html/rich-text';
import { asText } from '@framework/values/texts';

/** Shows the text of a question, which the server stores as escaped HTML. */
@Component({
  selector: 'question-text',
  imports: [RichText],
  template: `<kel-rich-text [html]="html()" />`,
  styles: `
    :host {
      display: block;
      min-width: 0;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class QuestionText {
  readonly stored = input('', { transform: asText });

  protected readonly html = computed(() => unescapeHtml(this.stored()));
}
