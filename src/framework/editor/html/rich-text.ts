import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { cleanHtml } from './clean-html';

/** Shows text from the editor. Angular's own sanitizer would remove alignment and indents. */
@Component({
  selector: 'kel-rich-text',
  template: '',
  styleUrl: './rich-text.scss',
  host: { '[innerHTML]': 'cleaned()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RichText {
  readonly html = input('');

  readonly #sanitizer = inject(DomSanitizer);
  protected readonly cleaned = computed(() =>
    this.#sanitizer.bypassSecurityTrustHtml(cleanHtml(this.html())),
  );
}
