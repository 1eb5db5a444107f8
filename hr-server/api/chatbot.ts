import { Envelope, inLanguage, rest } from '../route';

export const routes = [
  rest('GET', 'chatbot/:client/:lang/estado', (call) => {
    const greeting = {
      text: inLanguage(call, `Olá, ${call.user.name}.`, `Hello, ${call.user.name}.`),
      actions: [inLanguage(call, 'Os meus dados', 'My record')],
    };
    return new Envelope(1, [greeting], `conversa-${call.user.id}`);
  }),

  rest('POST', 'chatbot/:client/:lang/resposta/:id', (call) => {
    const question = decodeURIComponent(String(call.body['mensagem']));
    if (!/dados|record/i.test(question)) {
      return {
        text: inLanguage(call, 'Ainda não sei responder a isso.', 'I cannot answer that yet.'),
      };
    }
    return {
      text: inLanguage(call, 'Os seus dados estão no perfil.', 'Your details are in your profile.'),
      route: {
        url: '/fenwa/profile',
        label: inLanguage(call, 'Abrir o perfil', 'Open the profile'),
      },
    };
  }),
];
