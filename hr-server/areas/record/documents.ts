import type { Additions } from '../../additions';
import { approvalsOf, type Model } from '../../approvals';
import { failure } from '../../data/field-rules';
import type { Organisation } from '../../organisation';
import { asListed, employeeOf } from '../../params';
import { makePdf } from '../../pdf';
import { procedure, procedures, Raw, refuse, rest, type Call, type Row } from '../../route';
import { hoursAgo, sampleScan } from '../../seeds';
import {
  DOCUMENT_TYPES,
  documentsOf,
  FILE_TYPES,
  identityDocument,
  institutionalDocuments,
} from './documents-data';
import { pendingRows } from './pending-changes';
import { lookUp } from './record-texts';

const PDF = 'application/pdf';

/** The rows that `change` doesn't replace: each person has only one document of each type. */
function othersThan(change: Row, rows: Row[]): Row[] {
  const keyOf = (row: Row) => `${row['CD_DOC_ID']} ${row['CD_AGREGADO'] ?? ''}`;
  return rows.filter((row) => keyOf(row) !== keyOf(change));
}

export const DOCUMENT_MODELS = {
  change: {
    id: 17,
    code: 'PRT_APROV_DOCUMENTOS',
    name: ['Alteração de documento', 'Change of a document'],
    apply(org, { employee, change }) {
      const documents = documentsOf(org, employee);
      documents.identity = [...othersThan(change, documents.identity), { ...change }];
    },
  },
  removal: {
    id: 18,
    code: 'PRT_APROV_REM_DOCUMENTOS',
    name: ['Remoção de documento', 'Removal of a document'],
    apply(org, { employee, change }) {
      const documents = documentsOf(org, employee);
      documents.identity = othersThan(change, documents.identity);
    },
  },
} satisfies Record<string, Model>;

const identityTexts = (call: Call, row: Row) => ({
  ...row,
  DS_DOC: lookUp(call, DOCUMENT_TYPES, row['CD_DOC_ID']),
});

/** Filters by `pv_doc_type`: "C" for the employee's own, "A" for the household's, "" for both. */
const ofKind = (call: Call) => (row: object) =>
  call.param('pv_doc_type') !== ((row as Row)['CD_AGREGADO'] ? 'C' : 'A');

function current(call: Call) {
  const employee = employeeOf(call);
  const rows = documentsOf(call.org, employee).identity.filter(ofKind(call));
  const stored = (row: Row) => ({
    LINK: `documentos/${employee.code}/${row['ID']}`,
    DOC_NAME: `${DOCUMENT_TYPES[row['CD_DOC_ID']][0]}.pdf`,
    MIME_TYPE: PDF,
  });
  const answered = rows.map((row) => ({
    ...identityTexts(call, row),
    ...(!row['CD_AGREGADO'] && stored(row)),
  }));
  return { DOCUMENTOS: asListed(answered) };
}

function pending(call: Call) {
  const rows = [
    ...pendingRows(call, [DOCUMENT_MODELS.change], identityTexts),
    ...pendingRows(call, [DOCUMENT_MODELS.removal], identityTexts).map((row) => ({
      ...row,
      REMOVIDO: 'S',
    })),
  ];
  return { PRT_DOCUMENTOS: asListed(rows.filter(ofKind(call))) };
}

function filed(call: Call) {
  const employee = employeeOf(call);
  const onlyProofs = call.param('pv_only_show_cad_documents') === 'Y';
  const rows = onlyProofs ? documentsOf(call.org, employee).proofs : institutionalDocuments();
  const answered = rows.map((row) => ({
    ...row,
    TP_DOC_DESC: lookUp(call, FILE_TYPES, row['TP_DOC']),
    LINK: `documentos/${employee.code}/${row['ID']}`,
    MIME_TYPE: PDF,
  }));
  // This procedure sends one empty row if there are no documents.
  return { DOCUMENTOS: answered.length ? answered : [{}] };
}

function file(call: Call) {
  const employee = employeeOf(call, call.param('employee'));
  const { identity, proofs } = documentsOf(call.org, employee);
  const own = [...identity, ...proofs];
  const row = [...own, ...institutionalDocuments()].find(({ ID }) => ID === call.param('id'));
  if (!row) return refuse(call, 'O documento já não existe.', 'The document no longer exists.');
  const title = row['DESCRIPTION'] ?? identityTexts(call, row).DS_DOC;
  const lines = [
    own.includes(row) ? employee.fullName : call.org.name,
    row['NR_DOC_ID'] ?? row['YEAR'],
  ];
  return new Raw(makePdf(title, lines), PDF);
}

export const routes = [
  ...procedures('pay_cad_ident_json', {
    get_documentos_json: current,
    get_prt_docs_ident_json: pending,
  }),
  procedure('pay_cad_param_json.get_tipo_documentos_json', (call) => ({
    TIPOS_DOCUMENTOS: Object.keys(DOCUMENT_TYPES).map((code) =>
      identityTexts(call, { ID: code, CD_DOC_ID: code }),
    ),
  })),
  procedure('pay_cad_json.get_inst_documents_json', filed),
  rest('GET', 'documentos/:employee/:id', file),
];

/** The card of Beatriz's daughter has been renewed. */
function seed(org: Organisation): void {
  const beatriz = org.person('beatriz')!;
  const card = documentsOf(org, beatriz).identity.find((row) => row['CD_AGREGADO'] === '2')!;
  approvalsOf(org).propose({
    model: DOCUMENT_MODELS.change,
    employee: beatriz,
    change: {
      ...card,
      ...identityDocument(beatriz, '1', card['NR_DOC_ID'].replace('8ZY2', '6ZY3'), 12),
    },
    at: hoursAgo(44),
    documents: [sampleScan('cartao-leonor.png', 'Novo cartão')],
  });
}

export const additions: Additions = (org) => ({
  fieldRules: {
    FenwaColaborador_documentos: failure(
      'Não foi possível carregar os documentos.',
      "The documents couldn't be loaded.",
    ),
    FenwaColaborador_documentosAgregados: failure(
      'Não foi possível carregar os documentos do agregado.',
      "The family's documents couldn't be loaded.",
    ),
    FenwaColaborador_documentosInstitucionais: failure(
      'Não foi possível carregar os documentos institucionais.',
      "The institutional documents couldn't be loaded.",
    ),
    FenwaColaborador_documentosComprovativos: failure(
      'Não foi possível carregar os comprovativos.',
      "The proofs couldn't be loaded.",
    ),
  },
  models: Object.values(DOCUMENT_MODELS),
  seed: () => seed(org),
});
