import { openScreen, setUpViews } from '@testing/test-views';
import { QualificationChart } from './qualification-chart';

it('asks for no change, since there is nothing to save', async () => {
  setUpViews({ FenwaGestaoTempoQualificacaoChart: {} });
  const { screen } = await openScreen(QualificationChart, { content: {} });
  expect([screen.loaded(), screen.heldBack()]).toEqual([true, '']);
});
