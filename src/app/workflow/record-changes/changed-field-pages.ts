import { Component, computed, Directive, inject } from '@angular/core';
import { AddressesService } from '@app/colaborador/enderecos/addresses-service';
import { IdentificationService } from '@app/colaborador/identificacao/identification-service';
import { PayrollRecordService } from '@app/colaborador/processamento/payroll-record-service';
import { RecordCards } from '@framework/records/record-cards';
import { operationOf } from '@framework/screens/bases/call-service';
import { DetailState } from '../approval/detail-state';
import { WorkflowDetailBase } from '../approval/workflow-detail-base';
import { ChangeCard, type FieldChange } from './change-card';

const SECRET_FIELD = 'docPassword';
/** Always the same length, even for an empty password. */
const MASK = '••••••••';

/**
 * The address view has three fields called "Telefone" and three called "Morada". The end of a
 * field's key says to which section it belongs.
 */
const ADDRESS_SECTIONS = Object.entries({
  Prof: 'seccao1',
  Pessoal: 'seccao2',
  Emerg: 'labelEmergencia',
  Corresp: 'seccao3',
  Recibo: 'seccao4',
  Resid: 'seccao5',
});

/**
 * Some English labels repeat their section. Beside the section "Emergency", the label "Emergency
 * Phone" becomes "Phone".
 */
function withoutSection(label: string, section: string): string {
  const [word] = section.split(' ');
  return label.startsWith(`${word} `) ? label.slice(word.length + 1) : label;
}

const meanings = (...keys: string[]) =>
  Object.fromEntries(keys.map((key) => [key, `${key}.meaning`]));
const postalCode = (key: string) => [`${key}.CD_POSTAL`, `${key}.LOCALIDADE`];

/** A change to a single record, as one card for each field that it changes. */
@Directive()
abstract class ChangedFieldsPage extends WorkflowDetailBase<{ cadNre: string }> {
  override paramField = 'cadNre';

  protected readonly changes = computed(() =>
    this.getFields().map((key): FieldChange => ({
      title: withoutSection(this.getLabel(key), this.sectionOf(key)),
      section: this.sectionOf(key),
      subtitle: this.getLabel('labelEdicao'),
      oldLabel: this.getLabel('labelValorAntigo'),
      oldValue: shown(key, this.getOldValue(key)),
      newLabel: this.getLabel('labelValorEditado'),
      newValue: shown(key, this.getNewValue(key)),
    })),
  );

  protected sectionOf(_key: string): string {
    return '';
  }

  /**
   * If the request is already decided, the server sends a blank record. It would look like a
   * request to empty every field.
   */
  protected override isPending(record: { cadNre: string }): boolean {
    return !!record?.cadNre;
  }
}

function shown(key: string, value: unknown): unknown {
  if (key === SECRET_FIELD) return MASK;
  return typeof value === 'string' ? value.trim() : value;
}

@Component({
  selector: 'detalhe-identificacao',
  imports: [ChangeCard, DetailState, RecordCards],
  templateUrl: './changed-fields.html',
})
export class IdentificationApprovalDetail extends ChangedFieldsPage {
  override service = inject(IdentificationService);
  override prtFunc = operationOf(this.service, 'getCadastroPrtByKey');
  override getFunc = operationOf(this.service, 'getCadastro');
  override valueTranslator = {
    ...meanings('estadoCivil', 'genero', 'showBirthday'),
    habilitacoesLiterarias: 'habilitacoesLiterarias.descricao',
    pais: 'paisDsPais',
    distrito: 'distritoDsDistrito',
    concelho: 'concelhoDsConcelho',
    freguesia: 'freguesiaDsCompleto',
  };

  constructor() {
    super();
    this.viewName.set('FenwaColaborador_identificacao');
  }
}

@Component({
  selector: 'detalhe-enderecos',
  imports: [ChangeCard, DetailState, RecordCards],
  templateUrl: './changed-fields.html',
  host: { 'data-page': 'addresses' },
})
export class AddressesApprovalDetail extends ChangedFieldsPage {
  override service = inject(AddressesService);
  override prtFunc = operationOf(this.service, 'getEnderecoPrtByKey');
  override getFunc = operationOf(this.service, 'getEndereco');
  override valueTranslator = {
    ...meanings('reciboEmail'),
    codigoPostCorresp: postalCode('codigoPostCorresp'),
    codigoPostRecibo: postalCode('codigoPostRecibo'),
    codigoPostResid: postalCode('codigoPostResid'),
    paisCorresp: 'paisCorrespDescricacao',
    paisRecibo: 'paisReciboDescricao',
    paisResid: 'paisResidenciaDescricao',
  };

  constructor() {
    super();
    this.viewName.set('FenwaColaborador_enderecos');
  }

  protected override sectionOf(key: string): string {
    const section = ADDRESS_SECTIONS.find(([ending]) => key.endsWith(ending));
    return section ? this.getLabel(section[1]) : '';
  }
}

// Four pages share this selector. Without `data-page` Angular would give some of them the same id.
@Component({
  selector: 'detalhe-enderecos',
  imports: [ChangeCard, DetailState, RecordCards],
  templateUrl: './changed-fields.html',
  host: { 'data-page': 'payroll' },
})
export class PayrollApprovalDetail extends ChangedFieldsPage {
  override service = inject(PayrollRecordService);
  override prtFunc = operationOf(this.service, 'getPrtCadastroVencimentoByKey');
  override getFunc = operationOf(this.service, 'getCadastroVencimento');
  override extraViewNames = ['FenwaColaborador_pagamento'];
  override valueTranslator = meanings(
    'estadoFiscal',
    'estatutoDeficiente',
    'nrTitularesIrs',
    'adc',
  );

  constructor() {
    super();
    this.viewName.set('FenwaColaborador_estatutoFiscal');
  }
}
