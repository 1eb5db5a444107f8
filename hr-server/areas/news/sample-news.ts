import type { Attachment } from '../../approvals';
import { samplePdf, sampleScan } from '../../seeds';

export interface NewsItem {
  daysAgo: number;
  title: string;
  subtitle: string;
  /** HTML. */
  text: string;
  /** A file in `pictures/`, without its extension. */
  picture?: string;
  documents?: Attachment[];
}

const paragraphs = (...texts: string[]) => texts.map((text) => `<p>${text}</p>`).join('');

const table = (head: string[], ...rows: string[][]) => {
  const line = (tag: string, cells: string[]) =>
    `<tr>${cells.map((cell) => `<${tag}>${cell}</${tag}>`).join('')}</tr>`;
  return `<table>${line('th', head)}${rows.map((row) => line('td', row)).join('')}</table>`;
};

/** The latest first. */
export const sampleNews = (): NewsItem[] => [
  {
    daysAgo: 1,
    title: 'O novo edifício abre no próximo mês',
    subtitle:
      'As equipas de Lisboa mudam-se por fases. Veja onde fica o seu lugar e como lá chegar.',
    picture: 'office',
    text:
      paragraphs(
        'Depois de um ano de obras, o edifício da Rua do Cais está pronto. Tem <b>quatro pisos</b>, um refeitório com esplanada e doze salas de reunião.',
        'Cada equipa recebe as caixas dois dias antes da sua mudança. Os computadores seguem à parte.',
      ) +
      table(
        ['Equipa', 'Piso', 'Mudança'],
        ['Recursos Humanos', '1', 'Primeira semana'],
        ['Financeira', '2', 'Segunda semana'],
        ['Engenharia', '3 e 4', 'Terceira semana'],
      ),
    documents: [
      samplePdf('guia-da-mudanca.pdf', 'Guia da mudança', [
        'Identifique cada caixa com o seu nome.',
      ]),
      sampleScan('planta.png', 'Planta'),
    ],
  },
  {
    daysAgo: 6,
    title: 'Marque as suas férias com tempo',
    subtitle: 'Combine as datas com a sua equipa antes de as pedir.',
    picture: 'beach',
    text: `${paragraphs('Para pedir férias:')}<ol><li>Abra o calendário, em Tempo.</li><li>Escolha os dias.</li><li>Envie o pedido à sua chefia.</li></ol>`,
    documents: [samplePdf('regulamento-de-ferias.pdf', 'Regulamento de férias')],
  },
  {
    daysAgo: 13,
    title: 'Já pode obter a declaração de rendimentos',
    subtitle: 'Está em Documentos, junto das outras declarações.',
    text: paragraphs(
      'Confira os valores. Se encontrar uma diferença, fale com os Recursos Humanos.',
    ),
  },
  {
    daysAgo: 20,
    title: 'Sessenta voluntários limparam as margens do rio numa manhã de sábado',
    subtitle: 'Recolheram-se duas toneladas de resíduos.',
    picture: 'river',
    text: paragraphs(
      'Colegas de todas as áreas, muitos com a família, percorreram quatro quilómetros de margem.',
      'A próxima ação é a plantação de duzentos amieiros. As inscrições abrem em breve.',
    ),
  },
  {
    daysAgo: 31,
    title: 'Primeiros socorros: novas turmas',
    subtitle:
      'Há doze lugares em cada sessão, em Lisboa e no Porto. A inscrição faz-se junto da chefia.',
    picture: 'aid',
    text: paragraphs(
      'O curso dura catorze horas e dá direito a um certificado válido por três anos.',
    ),
    documents: [samplePdf('programa.pdf', 'Programa do curso')],
  },
  {
    daysAgo: 40,
    title: 'De bicicleta para o trabalho',
    subtitle: 'A garagem tem agora trinta lugares cobertos, cacifos e balneários.',
    picture: 'bicycle',
    text: paragraphs(
      'Peça a chave do seu cacifo na receção. Há tomadas para bicicletas elétricas.',
    ),
  },
  {
    daysAgo: 47,
    title: 'O seguro de saúde passa a cobrir mais',
    subtitle:
      'As consultas de psicologia e de nutrição ficam incluídas para todos os colaboradores, e também para os membros do agregado que estejam inscritos.',
    text: table(
      ['Cobertura', 'Antes', 'Agora'],
      ['Ambulatório', '1500 €', '2000 €'],
      ['Estomatologia', '300 €', '450 €'],
    ),
    documents: [samplePdf('condicoes-do-seguro.pdf', 'Condições do seguro de saúde')],
  },
  {
    daysAgo: 58,
    title: 'Dia aberto às famílias',
    subtitle: 'Mais de cem crianças vieram ver onde os pais trabalham.',
    picture: 'office',
    text: paragraphs('Houve visitas guiadas, oficinas de ciência e um lanche no jardim.'),
  },
  {
    daysAgo: 66,
    title: 'Caminhada anual na serra',
    subtitle: 'São nove quilómetros, com almoço no fim.',
    picture: 'river',
    text: paragraphs('O autocarro parte da sede às 8h30. Traga água e calçado confortável.'),
  },
  {
    daysAgo: 75,
    title: 'Fotografe as faturas, dispense o papel',
    subtitle: 'Os relatórios de despesas fazem-se agora do telemóvel.',
    text: paragraphs('Leia o código QR da fatura, e a data e o valor ficam preenchidos.'),
  },
  {
    daysAgo: 88,
    title: 'Vacinação no local de trabalho',
    subtitle: 'É gratuita e demora dez minutos.',
    picture: 'aid',
    text: paragraphs('Marque a sua hora no gabinete médico, extensão 340.'),
  },
  {
    daysAgo: 101,
    title: 'Colónia de férias para os mais novos',
    subtitle: 'Para filhos de colaboradores, dos seis aos catorze anos.',
    picture: 'beach',
    text: paragraphs('Entregue a ficha de inscrição nos Recursos Humanos.'),
    documents: [samplePdf('ficha-de-inscricao.pdf', 'Ficha de inscrição')],
  },
  {
    daysAgo: 120,
    title: 'Resultados do inquérito de satisfação',
    subtitle: 'Responderam oito em cada dez colaboradores.',
    text: `${paragraphs('O que mais pediram:')}<ul><li>horários mais flexíveis;</li><li>mais formação;</li><li>salas silenciosas.</li></ul>`,
  },
  {
    daysAgo: 150,
    title: 'Bem-vindo ao novo portal',
    subtitle: 'Os seus dados, o seu tempo e as suas despesas num só lugar.',
    text: paragraphs('Comece por conferir a sua morada e os seus contactos, em Colaborador.'),
  },
];
