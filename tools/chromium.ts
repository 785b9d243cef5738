import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

const NAMES = ['chromium', 'chromium-browser', 'google-chrome'];

const MISSING = `The journeys need Chromium, and none was found.
On Debian:  sudo apt-get install chromium
Elsewhere:  install Chromium or Chrome and set KESTROVA_CHROMIUM to the path of its program.`;

const FEATURES_OFF = [
  // Every new device would load these two pages of the address bar: three seconds of processor time.
  'WebUIOmniboxPopup,WebUIOmniboxAimPopup',
  // The switch replaces Playwright's own, so what that turns off is repeated.
  'AvoidUnnecessaryBeforeUnloadCheckSync,DestroyProfileOnBrowserClose,HttpsUpgrades,HttpsFirstBalancedModeAutoEnable',
  'LensOverlay,MediaRouter,PaintHolding,ThirdPartyStoragePartitioning,AvoidCorsURLLoaderRestartOnRedirect',
  'OptimizationHints,NetworkTimeServiceQuerying,AimEnabled,PreconnectToSearch',
];

/** The fake microphone plays a tone; a page still needs the permission to hear it. */
export const CHROMIUM_ARGS = [`--disable-features=${FEATURES_OFF.join()}`, '--use-fake-device-for-media-stream'];

export function requireChromium(): string {
  const path = findChromium();
  if (!path) throw new Error(MISSING);
  return path;
}

/** Only where that needs no password: as root on Debian, as in a container. */
export function installChromiumIfMissing(): void {
  if (findChromium() || process.getuid?.() !== 0 || !existsSync('/etc/debian_version')) return;
  console.log('Installing Chromium…');
  const { status, stderr } = spawnSync(
    'apt-get update -qq && apt-get install -y -qq --no-install-recommends chromium',
    {
      shell: true,
      stdio: ['ignore', 'ignore', 'pipe'],
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
    },
  );
  if (status !== 0) console.error(String(stderr));
}

function findChromium(): string | undefined {
  const named = process.env['KESTROVA_CHROMIUM'];
  const folders = process.env['PATH']?.split(delimiter) ?? [];
  const candidates = named ? [named] : NAMES.flatMap((name) => folders.map((folder) => join(folder, name)));
  return candidates.find((path) => existsSync(path));
}
