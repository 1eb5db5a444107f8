const FIRST = 'Álvaro Ana Bruno Célia Duarte Érica Filipe Inês João Luísa Óscar Rita Úrsula'.split(
  ' ',
);
const MIDDLE =
  "Amostra Cópia d'Ensaio Esboço Exemplo Figura Guião Ícone Maquete Molde Padrão".split(' ');
const LAST =
  'Alfa Beta Delta Épsilon Eta Gama Iota Kapa Lambda Miu Niu Ómega Pi Ró Sigma Tau Zeta'.split(' ');
const TEAMS = ['Armazém', 'Compras', 'Finanças', 'Jurídico', 'Vendas'];

/** Made-up people, sorted only by `code`. The benchmark `tools/bench/grid.ts` uses them too. */
export function localPeople(count = 10_000) {
  return Array.from({ length: count }, (_, index) => {
    const mixed = (index * 7919) % 10_007;
    const day = new Date(Date.UTC(2019, 0, 1 + ((mixed * 31) % 2000)));
    return {
      code: String(20_001 + index),
      name: [FIRST, MIDDLE, LAST].map((names) => names[mixed % names.length]).join(' '),
      team: TEAMS[mixed % TEAMS.length],
      balance: index % 97 ? (((mixed * 53) % 400_000) - 50_000) / 100 : null,
      since: day.toISOString().slice(0, 10),
    };
  });
}
