// The demo: npm start [-- --node] [--no-build]. PORT and HR_PORT move it to other ports.
// With --dev (`npm run dev`), it serves the development build, and reloads it after each edit.
import { SAMPLE_PASSWORD } from '../hr-server/data/people';
import { startHrServer } from '../hr-server/server';
import { buildDemo } from './build-demo';
import { startLiveBuild } from './live-build';
import { renewHrServer } from './live-hr-server';
import { startPageServer } from './page-server';

const SHOWS = {
  beatriz:
    'an employee: her own record, her time (an exit is missing), and what waits for approval',
  rui: 'an employee who works shifts, nights too',
  manuel: "a manager: his team's records, and some forty requests to approve",
  alice: 'an administrator: everyone\'s record, and "Alterar utilizador" in the user menu',
  sofia: 'an assistant: acts for Manuel through "Assessoria" in the user menu',
  emma: 'an employee who reads English',
  tiago: 'someone whose password has expired',
};

/** Starts a server on `port`, or on any free port if that one is taken, or reserved by Windows. */
function listen<T>(port: number, start: (port: number) => Promise<T>): Promise<T> {
  return start(port).catch((error) =>
    ['EADDRINUSE', 'EACCES'].includes(error.code) ? start(0) : Promise.reject(error),
  );
}

const isDev = process.argv.includes('--dev');
if (!isDev) buildDemo();
const live = isDev ? await startLiveBuild() : undefined;
const log = isDev ? console.log : undefined;

const services = process.argv.includes('--node') ? 'node' : 'oracle';
const pagePort = Number(process.env['PORT'] ?? 4200);
const hr = await listen(Number(process.env['HR_PORT'] ?? 4300), (port) =>
  startHrServer({ port, log }),
);
if (live) renewHrServer(hr, console.log, live.reload);
const clients = { acme: { server: hr.url }, beta: { server: hr.url + hr.beta.folder } };
const browser = await listen(pagePort, (port) =>
  startPageServer({ ...live?.options, port, source: 'web', services, clients }),
);
const phone = await listen(pagePort + 1, (port) =>
  startPageServer({ ...live?.options, port, source: 'app', services }),
);

const users = Object.entries(SHOWS).map(([login, shows]) => `  ${login.padEnd(9)}${shows}`);
console.log(`
Tarvelo is running, against a mock HR server of the "${services}" kind.

  In the browser         ${browser.url}acme/
  Another organisation   ${browser.url}beta/
  The phone app          ${phone.url}   (when it asks for its server: ${hr.url})

Sign in with the password ${SAMPLE_PASSWORD} as:

${users.join('\n')}

Ctrl+C stops it. The next start brings back the first data.`);
