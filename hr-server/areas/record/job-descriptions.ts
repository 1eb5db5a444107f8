import type { Text } from '../../route';

export interface JobDescription {
  /** HTML, by the key under which it is sent. */
  texts: Record<string, Text>;
  skills: Text[];
  hasDocument?: true;
}

const list = (...items: string[]) => `<ul>${items.map((item) => `<li>${item}</li>`).join('')}</ul>`;

const brief = (pt: string, en: string): JobDescription => ({
  texts: { DESCRICAO: [pt, en] },
  skills: [['Trabalho em equipa', 'Teamwork']],
});

/** By the job's code. */
export const JOB_DESCRIPTIONS: Record<string, JobDescription> = {
  1: brief('Dirige a empresa e representa-a.', 'Leads and represents the company.'),
  2: brief('Planeia e acompanha o trabalho da equipa.', 'Plans and follows the work of the team.'),
  3: brief('Gere a agenda e os pedidos da direção.', 'Runs the diary and requests of management.'),
  4: {
    hasDocument: true,
    texts: {
      DESCRICAO: [
        '<p>Assegura o <b>cumprimento das obrigações ambientais</b> da empresa e dos seus clientes.</p><p>Planeia campanhas de monitorização e prepara os relatórios para as autoridades.</p>',
        '<p>Ensures that the company and its clients <b>meet their environmental duties</b>.</p><p>Plans monitoring campaigns and prepares the reports for the authorities.</p>',
      ],
      NIV_EMPRESA: [
        'Especialista, reporta à coordenação',
        'Specialist, reports to the coordinator',
      ],
      PRE_EXPERIENCIA: ['Três anos em gestão ambiental', 'Three years in environmental management'],
      DS_HABILIT: ['Mestrado em Engenharia do Ambiente', 'Master’s in Environmental Engineering'],
      DS_AREA_RESP: [
        list('Licenças ambientais', 'Qualidade da água e do ar', 'Auditorias internas'),
        list('Environmental permits', 'Water and air quality', 'Internal audits'),
      ],
      DESC_FAMILIA: ['Engenharia e ambiente', 'Engineering and environment'],
      DS_COMP_RAMO: ['Conformidade', 'Compliance'],
      DS_BANDA: ['Quadros técnicos', 'Technical staff'],
      KPIS: [
        list('Relatórios entregues no prazo', 'Não conformidades resolvidas'),
        list('Reports delivered on time', 'Findings resolved'),
      ],
      NIV_SENIOR_DS_COMP: ['Carta de condução de ligeiros', 'Driving licence'],
    },
    skills: [
      [
        '<b>Legislação ambiental</b>, nacional e europeia',
        '<b>Environmental law</b>, national and European',
      ],
      ['<b>Análise de dados</b> de monitorização', '<b>Analysis</b> of monitoring data'],
      [
        '<b>Comunicação</b> com clientes e autoridades',
        '<b>Communication</b> with clients and authorities',
      ],
    ],
  },
  5: brief('Recebe, arruma e expede materiais.', 'Receives, stores and dispatches materials.'),
  6: brief('Analisa amostras de água e de solo.', 'Analyses samples of water and soil.'),
};
