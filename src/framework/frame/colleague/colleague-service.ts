import { inject, Injectable, signal, untracked } from '@angular/core';
import { Subject, type Observable } from 'rxjs';
import { AuthService } from '@core/auth/auth-service';
import { ConfigService } from '@core/config/config-service';
import { HttpApiService } from '@core/http/http-api-service';
import { readRecord, readRows } from '@core/http/read-reply';
import { signalPerPerson } from '@core/user-session';
import { sameEmployee } from '@framework/values/employee-number';
import { EmployeeListItem, type EmployeeList } from './employee-list-item';

export interface FormSubject {
  employee: string;
  /** As the picker shows it, such as "1007 - Beatriz Modelo". "" if it isn't known. */
  name: string;
}

/**
 * Knows the selected employee, whose data the screens show: the user, if nobody else is selected.
 * Also knows the approval process of the open screen, which decides whom the picker offers.
 */
@Injectable({ providedIn: 'root' })
export class KelColaboradorService {
  readonly #http = inject(HttpApiService);
  readonly #auth = inject(AuthService);
  readonly #config = inject(ConfigService);

  readonly #selection = signal<string | undefined>(undefined);
  readonly #selections = new Subject<string | undefined>();
  readonly #wfProc = signal('');
  readonly #wfProcs = new Subject<string>();
  readonly #pickerVisible = signal(false);
  /** "1007 - Beatriz Modelo", as soon as the picker knows it. */
  readonly selectedName = signal('');
  /** Whether the user has searched for somebody. If so, the user's own forms show a name too. */
  readonly hasSearched = signalPerPerson(() => false);
  readonly #formSubject = signalPerPerson<FormSubject | undefined>(() => undefined);
  /** The employee that the open form is about, if that isn't the selected one. */
  readonly formSubject = this.#formSubject.asReadonly();
  #timesNamed = 0;
  /**
   * The search that was still running when the user left the picker. Its result may select someone.
   */
  search?: Promise<void>;

  /** Stores the number as text, since servers send both 1001 and "1001". */
  setColaborador(employee: string | number): void {
    this.#select(String(employee));
  }

  clear(): void {
    this.#select('');
  }

  /** Emits every later selection, even if the same employee is selected again. */
  getSelectedColaborador(): Observable<string | undefined> {
    return this.#selections.asObservable();
  }

  getCurrentSelectedColaborador(): string {
    return this.#selection() ?? '';
  }

  /** The selection, else the user's own number: what a procedure takes as `pv_cad_nre`. */
  getSelectedOrOwn(): string {
    return this.getCurrentSelectedColaborador() || String(this.#auth.getAuthUser().userCode);
  }

  /** For forms: runs `start` with this employee selected, until its first `await`. */
  actFor<T>(employee: string, start: () => T): T {
    const selected = untracked(this.#selection);
    this.#selection.set(employee);
    try {
      return start();
    } finally {
      this.#selection.set(selected);
    }
  }

  /**
   * Opens a form about `subject`. The screen behind it still shows the selected employee. If
   * `subject` has no employee, the form is about the selected one.
   */
  async openFor<T>(subject: FormSubject, open: () => Promise<T>): Promise<T> {
    const { employee } = subject;
    const isOther = !!employee && !sameEmployee(employee, this.getSelectedOrOwn());
    this.#formSubject.set(isOther ? subject : undefined);
    try {
      return await open();
    } finally {
      // Another form may have been opened while this one was closing.
      this.#formSubject.update((current) => (current === subject ? undefined : current));
    }
  }

  async getColaboradores(userCode: number | string, search: string): Promise<EmployeeList> {
    const params = {
      pv_cad_nre: userCode,
      pv_wf_proc: this.#wfProc(),
      pv_search: search,
      // Read this at each call: the phone app has no configuration until it has a server.
      pv_nr_records: Number(this.#config.getConfigValue('colaboradorAutocompleteLimit')) || 15,
      pv_version: '2',
    };
    const path = 'pay_man_json.get_manager_all_employees_json';
    const request = this.#http.get(path, params, { write: false });
    const server = this.#http.getHttpServer();
    const lista = await readRows(request, 'EMPLOYEES');
    return { lista: lista.map((row) => new EmployeeListItem(row, server)) };
  }

  async checkColaborador(): Promise<boolean> {
    const request = this.#http.read('PAY_cAD_JSON.get_colab_info_json', {
      pv_cad_nre: this.getSelectedOrOwn(),
    });
    return (await readRecord(request, 'ColabInfo'))['IS_COLAB'] === 'true';
  }

  /**
   * Sets the approval process of the open screen. Another process has other employees, so the user
   * is selected again.
   */
  setWfProc(code: string): void {
    this.#timesNamed++;
    if (code === this.#wfProc()) return;
    this.#wfProc.set(code);
    this.#wfProcs.next(code);
    this.clear();
    this.setColaborador(this.#auth.getAuthUser().userCode);
  }

  /**
   * A screen calls this when it's created, and calls the returned function before it reads its
   * data. If the screen hasn't set an approval process by then, the previous screen's is removed.
   */
  endFormerWfProc(): () => void {
    const before = this.#timesNamed;
    return () => {
      if (this.#timesNamed === before) this.setWfProc('');
    };
  }

  getWfProc(): string {
    return this.#wfProc();
  }

  getWfProcObserver(): Observable<string> {
    return this.#wfProcs.asObservable();
  }

  showColabAutocompleteVisble(): void {
    this.#pickerVisible.set(true);
  }

  hideColabAutocompleteVisble(): void {
    this.#pickerVisible.set(false);
  }

  isColabAutocompleteVisble(): boolean {
    return this.#pickerVisible();
  }

  #select(employee: string | undefined): void {
    this.#selection.set(employee);
    this.#selections.next(employee);
  }

  // Public API: organisations' own screens use these.

  unset(): void {
    this.#select(undefined);
  }
}
