import { inLanguage, procedure, refusal } from '../route';

export const routes = [
  procedure('user_mng_json.save_lang_preference', (call) => {
    const language = call.param('pv_language');
    if (!['PT', 'EN'].includes(language)) {
      throw refusal(inLanguage(call, 'Idioma desconhecido.', 'Unknown language.'));
    }
    call.user.lang = language;
  }),
];
