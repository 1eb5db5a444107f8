import dayjs from 'dayjs';
import { ownTexts } from '@core/config/own-texts';
import { ISO_MASK } from '@framework/values/date-formats';
import { asText } from '@framework/values/texts';

export const FUNCTIONS_VIEW = 'FenwaColaborador_funcoesInternas';

export interface Skill {
  SKILL_DESCRIPTION?: string;
}

/** A job in the organisation, as the server sends it. The texts from `DESCRICAO` on are HTML. */
export interface InternalFunction {
  CAD_NRE?: string;
  CD_FUNC_INT?: string;
  FUNC_INT_DESC_ABRV?: string;
  FUNC_INT_DESC_COMP?: string;
  FUNC_INT_DESC_REDZ?: string;
  DT_INI?: string;
  DT_FIM?: string;
  /** The path, relative to the server's address. */
  DOCUMENT_LINK?: string;
  DESCRICAO?: string;
  NIV_EMPRESA?: string;
  PRE_EXPERIENCIA?: string;
  DS_HABILIT?: string;
  DS_AREA_RESP?: string;
  SKILLS?: Skill[] | Skill | '';
  DESC_FAMILIA?: string;
  DS_COMP_RAMO?: string;
  DS_BANDA?: string;
  KPIS?: string;
  NIV_SENIOR_DS_COMP?: string;
}

export function injectPeriodOf(): (job: InternalFunction) => string {
  const since = ownTexts({ pt: 'Desde', en: 'Since' });
  return ({ DT_INI, DT_FIM }) => {
    const [first, last] = [DT_INI, DT_FIM].map(asText);
    return first && !last ? `${since()} ${first}` : `${first} - ${last}`;
  };
}

export const SAMPLE_TEXTS = {
  pt: {
    name: 'Exemplo',
    experience: 'Experiência',
    area: 'Área Responsabilidade',
    qualification: 'Habilitação',
    level: 'Nível Empresa',
    description: 'Descrição da função',
    skill: 'Competência',
  },
  en: {
    name: 'Example',
    experience: 'Experience',
    area: 'Responsibility Area',
    qualification: 'Qualification',
    level: 'Company Level',
    description: 'Job description',
    skill: 'Skill',
  },
};

/** A made-up job that a guided tour can show if the employee has none. */
export function sampleFunction(employee: string, texts: typeof SAMPLE_TEXTS.pt): InternalFunction {
  const today = dayjs().format(ISO_MASK);
  return {
    CAD_NRE: employee,
    CD_FUNC_INT: '-99999',
    FUNC_INT_DESC_ABRV: texts.name,
    FUNC_INT_DESC_COMP: texts.name,
    FUNC_INT_DESC_REDZ: texts.name,
    DT_INI: today,
    DT_FIM: today,
    PRE_EXPERIENCIA: texts.experience,
    DS_AREA_RESP: texts.area,
    DS_HABILIT: texts.qualification,
    NIV_EMPRESA: texts.level,
    DOCUMENT_LINK: '',
    DESCRICAO: texts.description,
    SKILLS: [{ SKILL_DESCRIPTION: texts.skill }, { SKILL_DESCRIPTION: `${texts.skill} 2` }],
  };
}
