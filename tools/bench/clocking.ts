import type { Bench } from '../bench-frame/bench';

export default async function (bench: Bench) {
  await bench.table(async (visit, line) => {
    await visit.signIn();
    line(
      'open the clock-in screen, until its button can be pressed',
      await visit.open(
        'GestaoTempo/MarcacaoPonto',
        'clock-button button:not([aria-disabled=true])',
      ),
    );
    line(
      'open attendance, until its charts are drawn',
      await visit.open('GestaoTempo/Assiduidade', 'assiduidadeBarChart:not(.totals) canvas[width]'),
    );
  });
}
