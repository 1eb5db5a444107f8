import { Component, computed, inject, linkedSignal } from '@angular/core';
import { MatIcon } from '@angular/material/icon';
import { MatSelectModule } from '@angular/material/select';
import { AuthService } from '@core/auth/auth-service';
import { ownTexts } from '@core/config/own-texts';
import { nothingIfUnread } from '@core/http/read-reply';
import { injectDownload } from '@framework/files/inject-download';
import { RecordCards } from '@framework/records/record-cards';
import { RecordHeading } from '@framework/records/record-heading';
import { RecordScreen } from '@framework/records/record-screen';
import { LoadState } from '@framework/screens/load-state';
import { sameEmployee } from '@framework/values/employee-number';
import { TryAgain } from '@framework/screens/try-again';
import { EmployeeReadTabBase } from '../../bases/employee-read-tab-base';
import { PayslipRows } from './payslip-rows';
import { PayslipYearList, type PayslipDocument, type PayslipYear } from './payslips';
import { PayslipsService } from './payslips-service';

@Component({
  selector: 'recibos-mobile',
  imports: [
    LoadState,
    MatIcon,
    MatSelectModule,
    PayslipRows,
    RecordCards,
    RecordHeading,
    RecordScreen,
    TryAgain,
  ],
  templateUrl: './recibos-mobile.html',
  styleUrl: './recibos-mobile.scss',
})
export class RecibosMobile extends EmployeeReadTabBase<PayslipYearList> {
  readonly #service = inject(PayslipsService);
  readonly #auth = inject(AuthService);
  readonly #download = injectDownload();
  #employee = '';

  /** The year shown: at first the latest. */
  readonly anoSelect = linkedSignal<PayslipYear[], PayslipYear | undefined>({
    source: () => this.content()?.lista ?? [],
    computation: (years, chosen) =>
      years.find((year) => this.compareByAno(year, chosen?.value)) ?? years.at(-1),
  });
  protected readonly failedPart = computed(() => this.content()?.failedPart);
  protected readonly texts = ownTexts({
    pt: {
      noPayslips: 'Não há recibos deste ano.',
      noDeclaration: 'Ainda não há declaração deste ano.',
    },
    en: {
      noPayslips: 'No payslips for this year.',
      noDeclaration: 'No tax statement for this year yet.',
    },
  });

  constructor() {
    super();
    this.viewName.set('FenwaColaborador_recibos');
  }

  compareByAno(a?: PayslipYear, b?: PayslipYear): boolean {
    return !!a && !!b && a.ano === b.ano;
  }

  /** A manager sees which documents a colleague has, but can't open them. */
  showDownload(): boolean {
    return sameEmployee(this.colabService.getSelectedOrOwn(), this.#auth.getAuthUser().userCode);
  }

  download(document: PayslipDocument): Promise<void> {
    const { link, mes } = document;
    const year = this.anoSelect();
    const ofMonth = [year?.recibos, year?.declaracoes]
      .flatMap((documents) => documents?.lista ?? [])
      .filter((other) => other.mes === mes);
    // One month may have two documents, such as the salary and the holiday pay. On Android, a file
    // replaces another one of the same name.
    const number = ofMonth.indexOf(document) + 1;
    const suffix = number > 1 ? `_${number}` : '';
    const filename = `${year?.ano}_${mes || this.labelText('declaracao')}${suffix}.pdf`;
    const notice = this.labelText('downloadMessage');
    return this.#download(link, { filename, mimetype: 'application/pdf' }, notice);
  }

  protected async read(employee: string): Promise<PayslipYearList> {
    // The chosen year belongs to the documents of the employee who was shown before.
    if (!sameEmployee(employee, this.#employee)) this.anoSelect.set(undefined);
    this.#employee = employee;
    const reads = [this.#service.getRecibos(employee), this.#service.getDeclaracoes(employee)];
    const [payslips, declarations] = await Promise.all(
      reads.map((it) => it.catch(nothingIfUnread)),
    );
    const server = (declarations ?? payslips)?.server ?? '';
    const years = new PayslipYearList(payslips?.data ?? {}, declarations?.data ?? {}, server);
    // If there is no document to show, a failed read counts as a failure of the whole tab.
    if (!years.lista.length) await Promise.all(reads);
    years.failedPart = !payslips ? 'recibos' : !declarations ? 'declaracoes' : undefined;
    return years;
  }
}
