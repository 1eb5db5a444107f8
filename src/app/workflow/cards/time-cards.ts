import { Component, computed, type OnInit } from '@angular/core';
import { asText } from '@framework/values/texts';
import { namedAlike, type CardField, type CardLayout } from './card-layout';
import { RequestCard, RequestCardBase } from './request-card';

export const REQUESTER = { title: 'Nome', subtitle: 'Nre' };
export const DESCRIPTION: CardField = { key: 'labelDescricao', field: 'Description' };
export const DAYS: CardField[] = [
  { key: 'dataInicio', field: 'DtStart' },
  { key: 'dataFim', field: 'DtEnd' },
];
export const HOURS: CardField[] = [
  { key: 'horaInicio', field: 'HourStart' },
  { key: 'horaFim', field: 'HourEnd' },
];

/** The hours of a request for part of a day. A request for whole days has none. */
const HOURS_IF_ANY = HOURS.map((hour) => ({ ...hour, onlyIfFilled: hour.field }));

const SUBSTITUTION: CardField[] = [
  { key: 'diaIniFerias', field: 'OldDtStart' },
  { key: 'diaFimFerias', field: 'OldDtEnd' },
  { key: 'diaIniSubstituicao', field: 'NewDtStart' },
  { key: 'diaFimSubstituicao', field: 'NewDtEnd' },
];

@Component({
  selector: 'absentCard',
  imports: [RequestCard],
  template: '<request-card [of]="this" />',
})
export class AbsentCard extends RequestCardBase {
  layout(): CardLayout {
    return { ...REQUESTER, fields: [...DAYS, ...HOURS_IF_ANY, DESCRIPTION] };
  }
}

@Component({
  selector: 'holidayCard',
  imports: [RequestCard],
  template: '<request-card [of]="this" />',
})
export class HolidayCard extends RequestCardBase implements OnInit {
  #days = DAYS;

  ngOnInit(): void {
    if (this.card()['Type'] === 'R') this.#days = SUBSTITUTION;
  }

  layout(): CardLayout {
    return { ...REQUESTER, fields: [...this.#days, DESCRIPTION] };
  }
}

@Component({
  selector: 'taskCard',
  imports: [RequestCard],
  template: '<request-card [of]="this" [more]="qualifiers()" />',
})
export class TaskCard extends RequestCardBase {
  /**
   * The task's qualifiers. Each name is a label, and also the record's field that contains the
   * value.
   */
  protected readonly qualifiers = computed(() => {
    const task = this.card();
    const names = [task['Qualifiers']].flat().map(asText).filter(Boolean);
    return names.map((label) => ({ label, value: task[label], blank: !task[label] }));
  });

  layout(): CardLayout {
    const imputed = { key: 'horasImputaveis', field: 'ImputedMinutesVHours' };
    return { ...REQUESTER, fields: [...DAYS, ...HOURS, imputed, DESCRIPTION] };
  }
}

@Component({
  selector: 'marcacaoCard',
  imports: [RequestCard],
  template: '<request-card class="centred" [of]="this" />',
})
export class MarcacaoCard extends RequestCardBase {
  layout(): CardLayout {
    return {
      title: 'NOME_REDZ',
      subtitle: 'CAD_NRE',
      fields: [
        { key: 'marcacaoData', field: 'DATA' },
        {
          key: 'marcacaoTipo',
          field: 'ENTRADA_SAIDA',
          domain: 'PAY_TG_ASS_MAR_ENTRADA_SAIDA',
        },
        { key: 'marcacaoHora', field: 'HR' },
      ],
    };
  }
}

@Component({
  selector: 'trocaHorarioCard',
  imports: [RequestCard],
  template: '<request-card [of]="this" />',
})
export class TrocaHorarioCard extends RequestCardBase {
  layout(): CardLayout {
    return {
      title: 'NOME',
      subtitle: 'CAD_NRE',
      fields: [
        { key: 'trocarHorarioDataInicio', field: 'DT_INI' },
        { key: 'trocarHorarioDataFim', field: 'DT_FIM' },
        { key: 'trocarHorarioDataComunicacao', field: 'DT_COMUNI' },
        { key: 'trocarHorarioCodigoTurno', field: 'HOR_TUR_DESC', onlyIfFilled: 'CD_TURNO_PARA' },
        {
          key: 'trocarHorarioCodigoSemanal',
          field: 'HOR_SEM_DESC',
          onlyIfFilled: 'HOR_SEMANA_PARA',
        },
        { key: 'trocarHorarioRegraF', field: 'CD_FLEX_DES', blankIfEmpty: 'CD_FLEX' },
        { key: 'trocarHorarioMarcacoes', field: 'NR_MARCACOES' },
        { key: 'trocarHorarioMarcacoesMax', field: 'NR_MARCACOES_MAX' },
        { key: 'observacoes', field: 'OBS' },
      ],
    };
  }
}

/**
 * Any kind of event, with its description as the title. It shows each visible key of the view for
 * which the record has a field.
 */
@Component({
  selector: 'app-eventos-card',
  imports: [RequestCard],
  template: '<request-card [of]="this" />',
})
export class EventosCard extends RequestCardBase {
  layout(): CardLayout {
    const keys = Object.keys(this.viewConfig()?.view ?? {});
    const fields = namedAlike(...keys.filter((key) => Object.hasOwn(this.card(), key)));
    return { title: 'Description', fields };
  }
}
