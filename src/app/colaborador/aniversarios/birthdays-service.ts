import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { HttpApiService } from '@core/http/http-api-service';
import { rowsIn } from '@core/http/read-reply';
import { BirthdayList } from './birthday';

@Injectable()
export class BirthdaysService {
  readonly #http = inject(HttpApiService);

  /** The server chooses whose birthdays the user sees. */
  getAniversario(): Observable<BirthdayList> {
    return this.#http.read('pay_cad_ident_json.get_birthdays_json').pipe(
      map((reply) => rowsIn(reply, 'BIRTHDAYS', { refusal: 'empty' })),
      map((rows) => new BirthdayList(rows, this.#http.getHttpServer())),
    );
  }
}
