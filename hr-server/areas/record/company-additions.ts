import type { Additions } from '../../additions';
import { failure } from '../../data/field-rules';

const unread = (pt: string, en: string) =>
  failure(`Não foi possível carregar ${pt}.`, `The ${en} couldn't be loaded.`);

export const additions: Additions = () => ({
  fieldRules: {
    FenwaColaborador_gerais: unread('os dados gerais', 'general data'),
    FenwaColaborador_centroCustos: unread('os centros de custo', 'cost centers'),
    FenwaColaborador_colocacao: unread('a colocação', 'placement'),
    FenwaColaborador_vinculo: unread('os contratos', 'contracts'),
    FenwaColaborador_funcoesInternas: unread('as funções', 'job descriptions'),
    FenwaColaborador_classificacoesInternas: unread(
      'as classificações internas',
      'internal classifications',
    ),
    FenwaColaborador_classificacoesOficiais: unread(
      'as classificações oficiais',
      'official classifications',
    ),
    FenwaColaborador_equipas: unread('as equipas', 'teams'),
  },
});
