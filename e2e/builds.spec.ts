import { execFileSync } from 'node:child_process';
import { readdirSync, readFileSync } from 'node:fs';
import { DESKTOP, expect, PHONE, test } from './support/journey';

/** A line of an error report that names the place of `text` in the built files. */
function reportOf(text: string, folder: string): string {
  const files = readdirSync(folder).filter((file) => file.endsWith('.js'));
  for (const file of files) {
    const [before, after] = readFileSync(`${folder}/${file}`, 'utf8').split(text);
    const lines = before.split('\n');
    const place = `${file}:${lines.length}:${lines.at(-1)!.length + 1}`;
    if (after) return `    at e.get (https://rh.example.pt/acme/${place})`;
  }
  throw new Error(`No built file has "${text}"`);
}

for (const device of [PHONE, DESKTOP]) {
  for (const services of ['oracle', 'node']) {
    const build = `${device.source}-${services}`;

    test.describe(`the ${build} build`, () => {
      test.use({ ...device, build });

      test('signs in as its own kind of client, and opens a screen', async ({
        client,
        page,
        hr,
      }) => {
        await client.signInByForm('beatriz', 'fenwa/config');
        await expect(page.getByRole('combobox', { name: 'Idioma' })).toBeVisible();
        const base = services === 'oracle' ? 'api/' : '';
        expect(hr.callsTo('login').at(-1)?.path).toBe(`${base}auth/acme/${device.source}/login`);
      });

      for (const [text, file] of [
        ['utilizador/funcionalidades', 'src/core/authz/authz-service.ts'],
        ['set_expenses_mobile', 'src/app/expenses/expenses-service.ts'],
      ]) {
        test(`has its errors traced to ${file}`, () => {
          const input = reportOf(text, `dist/${build}`);
          const trace = ['tools/trace.mjs', `dist/maps/${build}`];
          const traced = execFileSync(process.execPath, trace, { input, encoding: 'utf8' });
          const [, source, line] = /\((.*):(\d+):\d+\)$/.exec(traced)!;
          expect(source).toBe(file);
          expect(readFileSync(source, 'utf8').split('\n')[Number(line) - 1]).toContain(text);
        });
      }
    });
  }
}
