import { inject, Injectable } from '@angular/core';
import { firstValueFrom, Subject, type Observable } from 'rxjs';
import { AuthService } from '@core/auth/auth-service';
import type { ApiResponse } from '@core/http/api-response';
import { HttpApiService } from '@core/http/http-api-service';
import { multipart } from '@core/http/multipart';
import { firstIn, replyTo } from '@core/http/read-reply';
import { isRecord } from '@core/is-record';
import { keptPerPerson } from '@core/user-session';
import { ClockState, type Direction } from './clock-state';

/** "MP" is the clocking card, "APP" the clock-in screen. */
export type MarkOrigin = 'MP' | 'APP';

/** Clocks the signed-in user in and out, whichever employee is selected. */
@Injectable({ providedIn: 'root' })
export class ClockingService {
  readonly #http = inject(HttpApiService);
  readonly #auth = inject(AuthService);
  readonly #marks = new Subject<boolean>();

  readonly clock = keptPerPerson(() => new ClockState());

  /**
   * `{}` if the server refuses the request or has no record, as on an employee's first day. Rejects
   * after any other failure, such as a Wi-Fi's sign-in page instead of the reply.
   */
  async getNextMark(): Promise<{ nextMark?: string }> {
    const path = 'pay_tg_ass_mar_node.get_status_json';
    const request = this.#http.get(path, this.#user(), { write: false });
    const reply = await replyTo(request);
    const isBlank = reply.status > 0 && !reply.withoutEnvelope && !isRecord(reply.message[0]);
    return isBlank ? {} : firstIn(reply, { known: ['nextMark'], refusal: 'empty' });
  }

  async registaMarcacao(direction: Direction, origin: MarkOrigin): Promise<ApiResponse | 'erro'> {
    const body = multipart({ ...this.#user(), pv_entrada_saida: direction, pv_origin: origin });
    const request = this.#http.post('pay_tg_ass_mar_node.set_mark_json', body, { write: true });
    const reply = await firstValueFrom(request);
    return reply.status === 0 ? 'erro' : reply;
  }

  setIsMark(flag: boolean): void {
    this.#marks.next(flag);
  }

  #user() {
    return { pv_login_codigo: this.#auth.getAuthUser().userCode };
  }

  // Public API: organisations' own screens use these.

  getIsMark(): Observable<boolean> {
    return this.#marks.asObservable();
  }
}
