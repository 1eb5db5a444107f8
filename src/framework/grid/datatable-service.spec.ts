import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import type { ConfigValues } from '@core/config/config-values';
import { httpError, ok, refused, setUpClient } from '@testing/test-client';
import { DatatableService } from './datatable-service';
import { DatatableFilterColumnList } from './rules/filter-column';

const [A, B] = [{ N: 1 }, { N: 2 }];
const FAILED = Object.assign([], { failed: true });

function setUp(values: ConfigValues = {}) {
  const { server } = setUpClient({ instSigla: 'ACME', ...values }, [DatatableService]);
  const service = TestBed.inject(DatatableService);
  service.setColumnsConfig([{ name: '', prop: 'N', type: 'number' }]);
  service.setRowsService('rows/{client}?a=1', [{ x: 1 }, {}]);
  return { server, service };
}

it.each([
  ['oracle', ok({ records: [A, 'x', B] }), [A, B]],
  ['oracle', ok({ records: A }), [A]],
  ['oracle', ok({ records: '' }), []],
  ['oracle', ok([A, B]), [A, B]],
  ['oracle', ok(A, B), [A, B]],
  ['oracle', ok({ records: null }), FAILED],
  ['oracle', ok(5), FAILED],
  ['oracle', refused(), []],
  ['oracle', httpError(0), FAILED],
  ['oracle', { error: 'Bad gateway' }, FAILED],
  ['node', ok(A), [A]],
  ['node', ok({}), []],
  ['node', refused('Erro', -1), FAILED],
] as const)('reads the rows of "%s" from reply %#', async (services, reply, rows) => {
  const { server, service } = setUp({ services });
  server.on('rows', reply);
  const read = await firstValueFrom(service.getRows(1, 10));
  expect([[...read], read.failed]).toEqual([[...rows], 'failed' in rows || undefined]);
});

it('asks for a page with its totals, or without a list for all rows', async () => {
  const { server, service } = setUp();
  await firstValueFrom(service.getRows(3, 50, new DatatableFilterColumnList()));
  await firstValueFrom(service.getRows(3, 50));
  expect(server.requests.map(({ url }) => url)).toEqual([
    'http://hr/rows/acme?a=1&x=1&pv_nr_records=50&pv_nr_page=3&parr_cols_tot=N',
    'http://hr/rows/acme?a=1&x=1',
  ]);
});

it.each([
  ['oracle', { internalServer: 'http://in/' }, 'ACME', 'http://in/'],
  ['oracle', { services: 'node' }, 'acme', 'http://hr/'],
  ['node', {}, 'ACME', 'http://hr/api/'],
  ['node', { api: undefined }, 'ACME', 'http://hr/'],
] as const)(
  'names the end point of an export: override "%s", %j',
  async (kind, values, code, at) => {
    const { server, service } = setUp(values);
    service.setOverrideServices(kind);
    await firstValueFrom(service.doExport(new DatatableFilterColumnList()), { defaultValue: 0 });
    expect(server.requests[0]).toMatchObject({
      url: `http://hr/xlsx?pv_inst_sigla=${code}&pv_end_point=${at}rows/acme%3Fa%3D1`,
      body: { x: 1 },
    });
  },
);
