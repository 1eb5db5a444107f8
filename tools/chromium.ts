import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

const NAMES = [
  // The headless-only Chromium. With it, a test costs the machine a quarter less.
  'chromium-headless-shell',
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
];
const NOT_ON_PATH = [
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
  'C:\\Program Files (x86)\\Microsoft\\Edge\\Application\\msedge.exe',
];

function onPath(name: string): string[] {
  return (process.env['PATH'] ?? '').split(delimiter).map((folder) => join(folder, name));
}

/** The browser named by CHROME_BIN, else the first Chromium on this machine. */
export function findChromium(): string | undefined {
  return process.env['CHROME_BIN'] || [...NAMES.flatMap(onPath), ...NOT_ON_PATH].find(existsSync);
}

/**
 * Makes sure that there is a Chromium. If none is found, installs Debian's, where that needs no
 * password. If there still is none, prints what to do and exits.
 */
export function requireChromium(): void {
  if (!findChromium() && onPath('apt-get').some(existsSync)) {
    console.log("No Chromium found: installing Debian's.");
    const get = 'DEBIAN_FRONTEND=noninteractive apt-get install -qqy';
    const install = `apt-get update -qq && { ${get} chromium-headless-shell || ${get} chromium; }`;
    const asRoot = process.getuid?.() === 0 ? '' : 'sudo -n ';
    spawnSync(`${asRoot}sh -c '${install}'`, {
      shell: true,
      stdio: ['ignore', 'ignore', 'inherit'],
    });
  }
  if (findChromium()) return;
  console.error(
    'Install Chromium (on Debian: sudo apt-get install chromium), or name yours in CHROME_BIN, and run this again.',
  );
  process.exit(1);
}

export function launchOptions() {
  return {
    executablePath: findChromium(),
    // Without a UTF-8 locale, as in many containers, "Declaração.pdf" would be saved as "download".
    env: { ...process.env, LC_ALL: 'C.UTF-8' },
    args: [
      '--disable-quic',
      // Without a graphics card, emulating one would keep a processor core busy for each browser.
      '--disable-gpu',
      '--disable-software-rasterizer',
      '--use-fake-device-for-media-stream',
      '--use-fake-ui-for-media-stream',
    ],
  };
}
