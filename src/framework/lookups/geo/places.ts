// The rows that the server sends have these fields. Screens also create such objects from a record.

export class Country {
  constructor(
    public ID: string,
    public ALPHA_2: string,
    public NAME: string,
  ) {}
}

export class District {
  constructor(
    public CD_DISTR: string,
    public DS_DISTR: string,
  ) {}
}

export class Municipality {
  declare CD_DISTR?: string;

  constructor(
    public CD_CONC: string,
    public DS_CONC: string,
  ) {}
}

export class Parish {
  declare CD_DISTR?: string;
  declare CD_CONC?: string;

  constructor(
    public CD_FREG: string,
    public DS_COMP: string,
  ) {}
}

export class PostalCode {
  constructor(
    public ID: string,
    public CD_POSTAL: string,
    public LOCALIDADE: string,
  ) {}
}

// Public API: organisations' own screens use these.

export type CountryList = Country[];
export type DistrictList = District[];
export type MunicipalityList = Municipality[];
export type ParishList = Parish[];
export type PostalCodeList = PostalCode[];
