import {
  afterRenderEffect,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  viewChild,
} from '@angular/core';
import { MatButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { ownTexts } from '@core/config/own-texts';
import { controlState } from '@framework/files/control-state';
import { KelNgValidationMsg } from '@framework/view-config/validation/validation-message';
import { asText } from '@framework/values/texts';
import { Latest } from '@core/latest';
import { setByUser, whileBound } from '../control-binding';
import { ControlInput } from '../field-input';
import { asSwitch } from '../field-values';
import { SignaturePad } from './signature-pad';

const WIDTH_WHILE_HIDDEN = 100;

/** A signature by finger or mouse. The control holds it as the data URL of a PNG image. */
@Component({
  selector: 'kel-ng-ui-signature',
  imports: [KelNgValidationMsg, MatButton, MatIcon, SignaturePad],
  templateUrl: './signature.html',
  styles: `
    :host {
      margin-bottom: var(--kel-space-2);
      // The canvas gets its width from this element. Without this rule, it would keep the element from
      // getting narrower.
      contain: inline-size;
    }

    .head {
      display: flex;
      align-items: end;
      justify-content: space-between;
      margin-bottom: var(--kel-space-2);
    }
  `,
})
export class KelNgUiSignature extends ControlInput {
  readonly isEditable = input(false, { transform: asSwitch('isEditable') });
  readonly isRequired = input(false, { transform: asSwitch('isRequired') });

  protected readonly texts = ownTexts({ pt: { clear: 'Apagar' }, en: { clear: 'Erase' } });
  protected readonly takesStrokes = computed(() => this.isEditable() && this.#control().enabled);
  private readonly pad = viewChild.required(SignaturePad);
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #control = controlState(this.controller);
  #width = 0;
  #shown = '';
  readonly #drawings = new Latest();

  constructor() {
    super();
    whileBound(this.controller, (control) => {
      const sizes = new ResizeObserver(() => {
        if (this.#host.clientWidth && this.#host.clientWidth !== this.#width) this.#redraw();
      });
      sizes.observe(this.#host);
      this.#redraw();
      const work = control.valueChanges.subscribe(() => {
        if (asText(control.value) !== this.#shown) this.#redraw();
      });
      work.add(() => sizes.disconnect());
      return work;
    });
    afterRenderEffect(() => (this.takesStrokes() ? this.pad().on() : this.pad().off()));
  }

  drawComplete(): void {
    this.#shown = this.pad().toDataURL('image/png', 0.5);
    setByUser(this.controller(), this.#shown);
  }

  protected clear(): void {
    this.controller().markAsTouched();
    setByUser(this.controller(), '');
  }

  /**
   * Draws the control's image again, since setting a canvas's width clears it. Never enlarges the
   * image.
   */
  #redraw(): void {
    const pad = this.pad();
    const isLatest = this.#drawings.begin();
    this.#width = this.#host.clientWidth;
    this.#shown = asText(this.controller().value);
    const room = this.#width || WIDTH_WHILE_HIDDEN;
    pad.set('canvasWidth', room);
    pad.clear();
    if (!this.#shown) return;
    const image = new Image();
    image.onload = () => {
      if (!isLatest()) return;
      const scale = Math.min(1, room / image.width);
      void pad.fromDataURL(image.src, { width: image.width * scale, height: image.height * scale });
    };
    image.src = this.#shown;
  }
}
