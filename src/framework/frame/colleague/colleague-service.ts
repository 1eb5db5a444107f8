import { inject, Injectable, signal, untracked } from '@angular/core';
import { Subject, type Observable } from 'rxjs';
import { AuthService } from '@core/auth/auth-service';
import { ConfigService } from '@core/config/config-service';
import { HttpApiService } from '@core/http/http-api-service';
import { readRecord, readRows } from '@core/http/read-reply';
import { signalPerPerson } from '@core/visit';
import { sameEmployee } from '@framework/values/employee-number';
import { EmployeeListItem, type EmployeeList } from './employee-list-item';

export interface FormSubject {
  employee: string;
  /** As the picker writes it; empty where it isn't known. */
  name: string;
}

/** The employee that the user acts on (none stands for the user), and the process of the open screen. */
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
  /** The user has looked for someone, so forms also say when they are about the user. */
  readonly hasSearched = signalPerPerson(() => false);
  readonly #formSubject = signalPerPerson<FormSubject | undefined>(() => undefined);
  /** Whom the open form is about, where that isn't the selected employee. */
  readonly formSubject = this.#formSubject.asReadonly();
  #timesNamed = 0;
  /**
   * The search for a name that was typed before the picker was left. Its end may select someone.
   */
  search?: Promise<void>;

  /** Kept as text: servers send the same number now as 1001, now as "1001". */
  setColaborador(employee: string | number): void {
    this.#select(String(employee));
  }

  clear(): void {
    this.#select('');
  }

  /** Every later selection, repeats included. */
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

  /** For the forms: whatever `start` does before it first waits is about this employee. */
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
   * Until it closes, the form that `open` shows is about `subject`. The screen behind it stays with
   * the selected employee, and so does a form that names nobody.
   */
  async openFor<T>(subject: FormSubject, open: () => Promise<T>): Promise<T> {
    const { employee } = subject;
    const isOther = !!employee && !sameEmployee(employee, this.getSelectedOrOwn());
    this.#formSubject.set(isOther ? subject : undefined);
    try {
      return await open();
    } finally {
      // While this one was closing, another may have been opened.
      this.#formSubject.update((current) => (current === subject ? undefined : current));
    }
  }

  async getColaboradores(userCode: number | string, search: string): Promise<EmployeeList> {
    const params = {
      pv_cad_nre: userCode,
      pv_wf_proc: this.#wfProc(),
      pv_search: search,
      // The configuration is read at each call: the phone app gets it only once it has a server.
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

  /** Another process has other employees, so the selection goes back to the user. */
  setWfProc(code: string): void {
    this.#timesNamed++;
    if (code === this.#wfProc()) return;
    this.#wfProc.set(code);
    this.#wfProcs.next(code);
    this.clear();
    this.setColaborador(this.#auth.getAuthUser().userCode);
  }

  /**
   * A screen calls this when it is made, and the result before it reads. If it has named no process
   * by then, that of the screen before ends, and the picker asks with none.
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

  // For hosts: nothing here calls these.

  unset(): void {
    this.#select(undefined);
  }
}
