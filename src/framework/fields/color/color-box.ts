import { Component, input } from '@angular/core';
import { MatIconButton } from '@angular/material/button';
import { ownTexts } from '@core/config/own-texts';
import { asText } from '@framework/values/texts';
import { setByUser } from '../control-binding';
import { BoxInput } from '../field-input';
import { TextBox } from '../text/text-box';
import { ViewField } from '../view-field/view-field';

/** A colour as text and as a swatch. Both open the device's own colour picker. */
@Component({
  selector: 'kel-color-box',
  imports: [MatIconButton, TextBox, ViewField],
  templateUrl: './color-box.html',
  styleUrl: './color-box.scss',
})
export class ColorBox extends BoxInput {
  readonly editable = input(false);
  readonly viewValue = input<unknown>();
  readonly maxLength = input<unknown>();
  readonly floatLabel = input<string>();

  protected readonly texts = ownTexts({
    pt: { pick: 'Escolher cor' },
    en: { pick: 'Choose colour' },
  });

  protected color(): string {
    return asText(this.controller().value);
  }

  protected open(picker: HTMLInputElement): void {
    if (this.controller().disabled) return;
    picker.value = /^#[\da-f]{6}$/i.test(this.color()) ? this.color() : '#000000';
    picker.click();
  }

  protected choose(color: string): void {
    setByUser(this.controller(), color);
  }
}
