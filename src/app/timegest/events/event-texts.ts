import { ownTexts } from '@core/config/own-texts';

/** Event texts for code whose view file lacks them. Call it in an injection context. */
export const injectEventTexts = () =>
  ownTexts({
    pt: {
      holiday: 'Férias',
      travel: 'Viagem',
      rest: 'Descanso Compensatório',
      extraWorkAvailability: 'Disp. Trabalho Suplementar',
      rosterAvailability: 'Disp. Escala Prev.',
      extraWork: {
        IHT: 'IHT',
        TRA: 'Horas Viagem',
        BHRS: 'Bolsa Horas',
        EXW: 'Trabalho Suplementar',
      },
      rejected: 'Rejeitada',
    },
    en: {
      holiday: 'Holidays',
      travel: 'Trip',
      rest: 'Compensatory rest',
      extraWorkAvailability: 'Available for overtime',
      rosterAvailability: 'Available on call',
      extraWork: {
        IHT: 'Exempt from fixed hours',
        TRA: 'Travel time',
        BHRS: 'Hour bank',
        EXW: 'Overtime',
      },
      rejected: 'Rejected',
    },
  });
