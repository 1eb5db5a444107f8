import { Component, input, output } from '@angular/core';
import { MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { ownTexts } from '@core/config/own-texts';

/** How much a click or an arrow key changes the height, in pixels: by two lines of text. */
const STEP = 48;

/** The strip under the editor that changes its height: by dragging, arrow keys or two buttons. */
@Component({
  selector: 'kel-wysiwyg-grippie',
  imports: [MatIcon, MatIconButton],
  templateUrl: './grippie.html',
  styleUrl: './grippie.scss',
})
export class EditorGrippie {
  /** The editing area's height in pixels, for screen readers. */
  readonly height = input(0);
  /** Emits how much higher the editing area must be, in pixels. */
  readonly resizeBy = output<number>();

  protected readonly step = STEP;
  protected readonly texts = ownTexts({
    pt: {
      height: 'Altura da caixa de texto',
      smaller: 'Diminuir a altura',
      larger: 'Aumentar a altura',
    },
    en: { height: 'Text box height', smaller: 'Make smaller', larger: 'Make larger' },
  });

  /** Set only while grabbing. */
  #lastY?: number;

  protected grab(event: PointerEvent, handle: HTMLElement): void {
    if (event.button !== 0) return;
    this.#lastY = Math.round(event.clientY);
    handle.setPointerCapture(event.pointerId);
  }

  protected drag({ clientY }: PointerEvent): void {
    if (this.#lastY === undefined) return;
    const y = Math.round(clientY);
    this.resizeBy.emit(y - this.#lastY);
    this.#lastY = y;
  }

  protected release(): void {
    this.#lastY = undefined;
  }

  protected moveByKey(event: Event, distance: number): void {
    event.preventDefault();
    this.resizeBy.emit(distance);
  }
}
