import { inject, Injectable } from '@angular/core';
import { ConfigService } from '@core/config/config-service';
import { ownTexts } from '@core/config/own-texts';
import { HttpApiService } from '@core/http/http-api-service';
import { readRows } from '@core/http/read-reply';
import { GuidedTour } from '@core/tour/tour-step';
import { signalPerPerson } from '@core/user-session';
import { injectDownload } from '@framework/files/inject-download';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { asText } from '@framework/values/texts';
import { readRecordList } from '../bases/record-list';
import { readGeneralInfo, readProfessionalInfo } from '../empresarial/company-reads';
import { SAMPLE_TEXTS, sampleFunction, type InternalFunction } from './internal-function';
import { Team } from './team';

@Injectable()
export class ProfessionalService {
  readonly #http = inject(HttpApiService);
  readonly #config = inject(ConfigService);
  readonly #colleagues = inject(KelColaboradorService);
  readonly #tour = inject(GuidedTour);
  readonly #download = injectDownload();
  readonly #sampleTexts = ownTexts(SAMPLE_TEXTS);
  readonly #chosen = signalPerPerson<InternalFunction | undefined>(() => undefined);

  async getFuncoesInternas(): Promise<InternalFunction[]> {
    const employee = this.#colleagues.getSelectedOrOwn();
    const request = this.#http.read('pay_cad_infprof_json.get_info_func_int', {
      pv_cad_nre: employee,
    });
    const functions = await readRows<InternalFunction>(request, 'INFO_FUNC_INT', {
      refusal: 'empty',
    });
    const needsSample = !functions.length && this.#tour.inProgress();
    return needsSample ? [sampleFunction(employee, this.#sampleTexts())] : functions;
  }

  geInfoProf(nre: string | number) {
    return readProfessionalInfo(this.#http, 'pay_cad_infprof_json.get_info_profs_json', nre);
  }

  getInfoGeral(nre: string | number) {
    return readGeneralInfo(this.#http, nre);
  }

  getInfoEquipas(nre: string | number) {
    const request = this.#http.read('pay_cad_infprof_json.get_info_equipas_json', {
      pv_cad_nre: nre,
    });
    return readRecordList(request, 'INFO_EQUIPAS', Team);
  }

  /** Passes the chosen job from its card to the screen that describes it. */
  setFuncaoInterna(chosen: InternalFunction): void {
    this.#chosen.set(chosen);
  }

  getFuncaoInterna(): InternalFunction | undefined {
    return this.#chosen();
  }

  saveDocument({ DOCUMENT_LINK: link, FUNC_INT_DESC_REDZ: name }: InternalFunction): void {
    const address = this.#http.getHttpServer() + asText(link);
    if (link) void this.#download(address, { filename: asText(name) });
  }

  isMobile(): boolean {
    return this.#config.isAppMobile();
  }
}
