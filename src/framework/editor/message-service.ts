import { Injectable } from '@angular/core';
import { Subject, type Observable } from 'rxjs';

const MESSAGE_MS = 7000;

/** Carries short error texts to the line under one editor. An empty text clears the line. */
@Injectable()
export class EditorMessageService {
  readonly #messages = new Subject<string>();

  getMessage(): Observable<string> {
    return this.#messages.asObservable();
  }

  sendMessage(text: string): void {
    this.#messages.next(text);
    this.clearMessageIn(MESSAGE_MS);
  }

  clearMessageIn(milliseconds: number): void {
    setTimeout(() => this.#messages.next(''), milliseconds);
  }

  /** Runs an operation of the executor. If it throws, shows the error's text. */
  tellFailureOf(operation: () => void): void {
    try {
      operation();
    } catch (failure) {
      this.sendMessage(failure instanceof Error ? failure.message : String(failure));
    }
  }
}
