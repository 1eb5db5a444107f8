export interface Person {
  id: number;
  /** Employee number. */
  code: string;
  login: string;
  password: string;
  name: string;
  fullName: string;
  /** "PT", "EN", or "0" for none chosen. */
  lang: string;
  passwordExpired: boolean;
  /** The manager's employee number. */
  manager?: string;
  /** The codes of the person's rights, such as "VORMI_SUPER_USER". */
  rights: string[];
  /** Employee numbers of those for whom this person may act (assessoria). */
  assists: string[];
}

export const SAMPLE_PASSWORD = 'Segredo1';

export function person(
  id: number,
  login: string,
  fullName: string,
  more: Partial<Person> = {},
): Person {
  const words = fullName.split(' ');
  return {
    id,
    code: String(1000 + id),
    login,
    password: SAMPLE_PASSWORD,
    name: `${words[0]} ${words.at(-1)}`,
    fullName,
    lang: 'PT',
    passwordExpired: false,
    rights: [],
    assists: [],
    ...more,
  };
}

export const samplePeople = (): Person[] => [
  person(2, 'alice', 'Alice Ensaio Padrão', {
    rights: ['VORMI_SUPER_USER', 'ACME_ADMINISTRATION'],
  }),
  person(3, 'manuel', 'Manuel Esboço Figurante', { manager: '1002' }),
  person(4, 'sofia', 'Sofia Rascunho Minuta', { manager: '1002', assists: ['1003'] }),
  person(7, 'beatriz', 'Beatriz Exemplo Amostra Modelo', { manager: '1003' }),
  person(8, 'rui', 'Rui Protótipo Maquete', { manager: '1003', lang: '0' }),
  person(9, 'emma', 'Emma Sample Placeholder', { manager: '1003', lang: 'EN' }),
  person(10, 'tiago', 'Tiago Fictício Molde', { manager: '1003', passwordExpired: true }),
];

/** The part of a `Call` that says who asks, and in which organisation. */
interface Caller {
  org: { people: Person[] };
  user: Person;
}

/** Whose records the caller may see: first their own, then their team's. A super user sees all. */
export function peopleInCharge({ org, user }: Caller): Person[] {
  const seesAll = user.rights.includes('VORMI_SUPER_USER');
  const others = org.people.filter((person) => person !== user);
  return [user, ...others.filter((person) => seesAll || person.manager === user.code)];
}

export function mayActFor(call: Caller, employeeNumber: string): boolean {
  return peopleInCharge(call).some((person) => person.code === employeeNumber);
}

/** Relative to the organisation's `server` address. */
export const photoUrl = (person: Pick<Person, 'code'>) => `fotos/${person.code}.svg`;
