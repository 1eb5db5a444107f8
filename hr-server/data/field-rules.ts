import { perOrganisation } from '../organisation';

export interface Twin {
  pt: string;
  en: string;
}

/** What an organisation changes of one entry of a view. */
export interface FieldOverride {
  label?: Twin;
  helpText?: Twin;
  /** The modes that it holds for; all three when absent. */
  modes?: ('view' | 'edit' | 'insert')[];
  /** Holds only for screens about these employees. */
  employees?: string[];
  /** `visible`, `editable`, `required`, `maxLength`, `atomo` and the other settings of a field. */
  [setting: string]: unknown;
}

/** By view id, then by key. */
export type FieldOverrides = Record<string, Record<string, FieldOverride>>;

/** The shipped files leave `switch` out: an organisation decides which tabs its people may edit. */
const mayEdit = (): Record<string, FieldOverride> => ({
  switch: { label: { pt: 'Editar', en: 'Edit' }, visible: true, type: '1', modes: ['view'] },
});

const failure = (pt: string, en: string): Record<string, FieldOverride> => ({
  error: { label: { pt, en }, visible: true, type: '1', modes: ['view'] },
});

const acme = (): FieldOverrides => ({
  FenwaColaborador_identificacao: {
    ...mayEdit(),
    ...failure('Não foi possível ler a identificação.', 'The identification could not be read.'),
    titulo: { label: { pt: 'Título Académico', en: 'Academic title' } },
  },
  FenwaColaborador_enderecos: mayEdit(),
  FenwaColaborador_agregados: {
    ...failure('Não foi possível ler os agregados.', 'The family members could not be read.'),
    // A document attached by mistake can be taken back, in either language and dialog.
    remove: { visible: true },
  },
  FenwaColaborador_EstabelecimentosEnsino: failure(
    'Não foi possível ler os estabelecimentos de ensino.',
    'The educational establishments could not be read.',
  ),
  Amostras_exemplo: {
    cargo: { label: { pt: 'Função', en: 'Role' } },
    fax: { visible: false, editable: false },
  },
});

const beta = (): FieldOverrides => ({
  Tarvelo: {
    badge: { label: { pt: 'Em análise', en: 'Under review' } },
    noData: { label: { pt: 'Ainda não há registos', en: 'No records yet' } },
  },
  FenwaColaborador_identificacao: {
    ...mayEdit(),
    titulo: { label: { pt: 'Grau', en: 'Degree' }, required: false },
    nomeAbreviado: { visible: false, editable: false },
    showBirthday: { atomo: 'VORMI_SUPER_USER' },
  },
  FenwaColaborador_enderecos: mayEdit(),
});

/** A test may add its own: `fieldOverridesOf(hr.acme)[view] = { key: { visible: false } }`. */
export const fieldOverridesOf = perOrganisation((org) => (org.code === 'acme' ? acme() : beta()));

export interface MessageOverride {
  type: string;
  pattern?: string;
  errorMessage: Twin;
}

export const messageOverridesOf = perOrganisation((org): MessageOverride[] =>
  org.code === 'beta'
    ? [
        {
          type: 'required',
          errorMessage: { pt: 'Preencha este campo.', en: 'Fill in this field.' },
        },
      ]
    : [],
);
