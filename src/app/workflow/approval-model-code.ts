export const EXPENSE_REPORT_CODE = 'PAY_PRO_EXPENSES';

/** An activity's `code_model` → the route of its page. */
export const ApprovalModelCode: ReadonlyMap<string, string> = new Map([
  ['PRT_APROV_ENDERECOS', 'Enderecos'],
  ['PRT_APROV_IDENTIFICACAO', 'Identificacao'],
  ['PRT_APROV_ELEMENTOS_RET', 'ElementosRetributivos'],
  ['PRT_APROV_DOCUMENTOS', 'Documentos'],
  ['PRT_APROV_REM_DOCUMENTOS', 'Documentos'],
  ['PRT_APROV_AGREGADOS', 'Agregados'],
  ['PRT_APROV_DEL_AGREGADOS', 'Agregados'],
  ['PRT_APROV_ESTAB_ENSINO', 'EstabEnsino'],
  ['PAY_TG_ABSENT', 'Ausencias'],
  ['PAY_TG_HOLIDAYS', 'Ferias'],
  ['PAY_TG_OVERTIME', 'TrabalhoSuplementar'],
  ['PAY_TG_REST', 'TrabalhoSuplementar'],
  ['PAY_PRO_EXP_ADVANCEMENT', 'Adiantamentos'],
  [EXPENSE_REPORT_CODE, 'Despesas'],
  ['PAY_PRO_EXP_TRAVEL', 'Viagens'],
  ['PAY_TG_ESCALAS_HORARIAS', 'TrocaHorario'],
  ['REZ_ACTION_CANDIDATE', 'RezActionCandidate'],
  ['PAY_TG_ASS_MARKS', 'Marcacoes'],
  ['PAY_CAD_CONTR_RENEW', 'RenovacaoContrato'],
  ['PAY_TG_AVAILABLE_GROUPS', 'Disponibilidade'],
]);

/** The route of a request's page; "" if there is none. The approval screen then shows alone. */
export function detailRouteOf(code = ''): string {
  return String(code).includes('TSK') ? 'Tarefas' : (ApprovalModelCode.get(code) ?? '');
}
