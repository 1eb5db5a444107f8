import { inLanguage, refusal, rest } from '../route';
import { sheetModels, workbook } from '../workbook';

export const routes = [
  rest('GET', 'xlsx/getXlsx', (call) => {
    const model = sheetModels.get(call.param('modelName'));
    if (!model) return refusal(inLanguage(call, 'Modelo desconhecido.', 'Unknown model.'));
    return workbook(model(call, new URL(call.param('url'), call.address)));
  }),
];
