import { TestBed } from '@angular/core/testing';
import { httpError, ok, refused, setUpClient } from '@testing/test-client';
import { HouseholdMember } from './agregados/household-member';
import { HouseholdService } from './agregados/household-service';
import { AddressesService } from './enderecos/addresses-service';
import { SchoolsService } from './estabelecimentos/schools-service';
import { IdentificationService } from './identificacao/identification-service';
import { QualificationsService } from './identificacao/qualifications-service';

function start(reply: object) {
  const { server, config } = setUpClient({}, [
    IdentificationService,
    QualificationsService,
    AddressesService,
    SchoolsService,
    HouseholdService,
  ]);
  server.on('', reply);
  return { server, config, household: TestBed.inject(HouseholdService) };
}

beforeEach(() => vi.spyOn(console, 'error').mockImplementation(() => {}));
afterEach(() => vi.restoreAllMocks());

describe('reading a record', () => {
  it('tells "nothing pending" from a reply without the record', async () => {
    start(ok({ PRT_ENDERECOS: '', PRT_CADASTRO: { CAD_NRE: 1001, PHOTOURL: 'f.png' } }));
    const identification = TestBed.inject(IdentificationService);
    expect((await TestBed.inject(AddressesService).getEnderecoPrt(1001)).cadNre).toBe('');
    expect((await identification.getCadastroPrtByKey(900)).foto).toBe('http://hr/f.png');
    await expect(identification.getCadastro(1001)).rejects.toThrow('CADASTRO');
  });

  it('rejects a refusal without making an error report of it', async () => {
    start(refused('Sem acesso'));
    await expect(TestBed.inject(AddressesService).getEndereco(1)).rejects.toThrow('Sem acesso');
    expect(console.error).not.toHaveBeenCalledWith(expect.anything(), expect.any(Error));
  });
});

describe('reading a list', () => {
  it.each([
    ['a list', ok({ AGREGADOS: [{ ID: 1 }, { ID: 2 }] }), [1, 2]],
    ['one row', ok({ AGREGADOS: { ID: 1 } }), [1]],
    ['an empty text', ok({ AGREGADOS: '' }), []],
    ['no key', ok({}), []],
    ['a warning', refused(), []],
    ['an error', refused('ORA-1', -1), 'rejected'],
    ['a lost connection', httpError(0), 'rejected'],
    ['no record', ok(), []],
  ])('from %s', async (_, reply, expected) => {
    const ids = start(reply)
      .household.getAgregados(1001)
      .then(({ lista }) => lista.map(({ id }) => id));
    expect(await ids.catch(() => 'rejected')).toEqual(expected);
  });

  it('finds a member by number or text', async () => {
    const { household } = start(ok({ AGREGADOS: [{ CD_AGREGADO: 2, NOME_AGREGADO: 'Rita' }] }));
    expect((await household.getAgregadoByCdAgregado(1001, '2'))?.nome).toBe('Rita');
    expect(await household.getAgregadoByCdAgregado(1001, 3)).toBeUndefined();
  });

  it('takes one qualification for a list of one', async () => {
    const row = { CD_HAB_LIT: 5, DS_COMP: 'Licenciatura' };
    const { server } = start(ok({ HABS_LITERS: [row] }));
    const service = TestBed.inject(QualificationsService);
    expect(await service.getHabilitacoes()).toEqual([{ id: '5', descricao: 'Licenciatura' }]);
    server.on('', ok({ HABS_LITERS: row }));
    expect(await service.getHabilitacoes()).toHaveLength(1);
  });

  it('keeps a look-up list that has entries, until server or language changes', async () => {
    const { server, config } = start(httpError(0));
    const schools = TestBed.inject(SchoolsService);
    const offered = async (DS_REDUZ?: string) => {
      server.on('', ok({ ESTAB_ENSINO_PARAM: DS_REDUZ ? { ID: 40, DS_REDUZ } : '' }));
      return (await schools.getEstabelecimentos())[0]?.desc;
    };
    await expect(schools.getEstabelecimentos()).rejects.toThrow();
    expect([await offered(), await offered('A'), await offered('B')]).toEqual([
      undefined,
      'A',
      'A',
    ]);
    config.setConfigValue('locale', 'en');
    expect(await offered('C')).toBe('C');
    config.setConfigValue('server', 'http://other/');
    expect(await offered('D')).toBe('D');
  });
});

describe('removing a member', () => {
  it.each([
    ['accepted', ok({ status: 1, text: 'Sim' }), 'done: Sim'],
    ['refused inside a good reply', ok({ status: '0', text: 'Não' }), 'failed: Não'],
    ['refused', refused('Não'), 'failed: Não'],
  ])('%s', async (_, reply, expected) => {
    const { server, household } = start(reply);
    const outcome = await household
      .del(new HouseholdMember({ CAD_NRE: 1001, CD_AGREGADO: 2 }))
      .then(
        ({ text }) => `done: ${text}`,
        ({ text }) => `failed: ${text}`,
      );
    expect(outcome).toBe(expected);
    expect(server.requests[0].url).toMatch(/\?pv_cad_nre=1001&pv_cd_agregado=2$/);
  });
});
