import { TestBed } from '@angular/core/testing';
import { DeviceFiles } from '@device/device-files';
import { DeviceOpener } from '@device/device-opener';
import { setUpClient, shownMessage } from '@testing/test-client';
import { SpreadsheetService } from './spreadsheet-service';

async function exportOf(reply: Blob | null, xlsxApi?: string, open = (): unknown => undefined) {
  const saved: string[] = [];
  const { server } = setUpClient({ server: 'http://hr/acme/', xlsxApi }, [
    { provide: DeviceFiles, useValue: { save: (file: File) => saved.push(file.name) } },
    { provide: DeviceOpener, useValue: { open } },
  ]);
  server.on('getXlsx', reply);
  const done = await TestBed.inject(SpreadsheetService).exportModel('m', 'u/{client}', 'Lista');
  return { done, saved, address: server.requests[0].url };
}

it.each([
  [undefined, 'http://hr/xlsx/'],
  ['http://x/sheets/', 'http://x/sheets/'],
])('saves the workbook of the service at %s', async (xlsxApi, base) => {
  expect(await exportOf(new Blob(['PK…']), xlsxApi)).toEqual({
    done: true,
    saved: ['Lista.xlsx'],
    address: `${base}getXlsx?modelName=m&url=u/acme`,
  });
});

it.each([
  ['nothing', null],
  ['an empty file', new Blob([])],
  ['a page', new Blob(['Erro'], { type: 'text/html' })],
  ['a page under another type', new Blob(['\n<html>'])],
  ['JSON', new Blob(['{"error":1}'])],
])('saves nothing if the reply is %s, and tells the user', async (_, reply) => {
  expect(await exportOf(reply)).toMatchObject({ done: false, saved: [] });
  expect(await shownMessage()).toContain('possível criar o ficheiro Excel');
});

it("reports a failure if the phone can't open the workbook", async () => {
  const failing = () => Promise.reject(new Error('full'));
  expect((await exportOf(new Blob(['PK…']), undefined, failing)).done).toBe(false);
});
