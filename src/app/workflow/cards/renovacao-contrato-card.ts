import { Component } from '@angular/core';
import type { CardLayout } from './card-layout';
import { RequestCard, RequestCardBase } from './request-card';

@Component({
  selector: 'app-renovacao-contrato-card',
  imports: [RequestCard],
  template: '<request-card [of]="this" />',
})
export class RenovacaoContratoCard extends RequestCardBase {
  layout(): CardLayout {
    return {
      title: 'NOME',
      subtitle: 'CAD_NRE',
      fields: [
        // Don't correct the misspelt key: the organisations' views use it too.
        { key: 'tipoConrato', field: 'TIPO_CONTRATO_DESC' },
        { key: 'dataInicio', field: 'DT_INI' },
        { key: 'dataFim', field: 'DT_FIM_CONTRATO' },
        {
          key: 'periodoExperimental',
          field: 'PERIODO_EXPERIMENTAL',
          onlyIfFilled: 'PERIODO_EXPERIMENTAL',
        },
      ],
    };
  }
}
