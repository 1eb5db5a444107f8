import { TestBed } from '@angular/core/testing';
import { httpError, setUpClient } from '@testing/test-client';
import { FileMobileService } from './file-mobile-service';
import { injectDownload } from './inject-download';

const PAYSLIP = { filename: '2023_5.pdf', mimetype: 'application/pdf' };
const PDF = new Blob(['%PDF'], { type: 'application/pdf' });

function start() {
  const saved: string[] = [];
  const device = { createFile: ({ name }: File) => saved.push(name) };
  const { server } = setUpClient({}, [{ provide: FileMobileService, useValue: device }]);
  return { server, saved, download: TestBed.runInInjectionContext(injectDownload) };
}

describe('a download', () => {
  it('is requested once for two clicks, and another file can load meanwhile', async () => {
    const { server, saved, download } = start();
    server.on('slips/', PDF);
    await Promise.all([
      download('slips/5', PAYSLIP),
      download('slips/5', PAYSLIP),
      download('slips/6', { filename: '2023_6.pdf' }),
    ]);
    expect(saved.sort()).toEqual(['2023_5.pdf', '2023_6.pdf']);
  });

  it.each([
    ['Recibo 12.2024', 'Recibo 12.2024.pdf'],
    ['Recibo.mp4', 'Recibo.mp4'],
  ])('of "%s" is saved as "%s"', async (filename, name) => {
    const { server, saved, download } = start();
    server.on('slips/5', PDF);
    await download('slips/5', { ...PAYSLIP, filename });
    expect(saved).toEqual([name]);
  });

  it.each([
    ['an error', httpError(500)],
    ['a gateway’s page', new Blob(['<html></html>'], { type: 'text/html' })],
  ])('saves nothing of %s, and can be tried again', async (_, reply) => {
    const { server, saved, download } = start();
    server.on('slips/5', reply);
    await download('slips/5', PAYSLIP);
    expect(saved).toEqual([]);
    server.on('slips/5', PDF);
    await download('slips/5', PAYSLIP);
    expect(saved).toEqual(['2023_5.pdf']);
  });
});
