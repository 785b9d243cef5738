import { spawnSync } from 'node:child_process';

export type BuildSettings = Readonly<Record<string, string>>;

const REQUIRED = ['VITE_BACKEND_URL', 'VITE_BACKEND_PUBLISHABLE_KEY'];

/** For the embedded backend. Every setting is named, so that nothing of a hosted project gets in from `.env.local`. */
export function embeddedSettings(publishableKey: string): BuildSettings {
  return {
    // The page's own origin: one build serves any port.
    VITE_BACKEND_URL: '/',
    VITE_BACKEND_PUBLISHABLE_KEY: publishableKey,
    VITE_PUBLIC_APP_ORIGIN: '',
    VITE_BUILD_ENV: 'local',
    VITE_ANDROID_APP: 'false',
    VITE_VOICE_SCREEN: process.env['VITE_VOICE_SCREEN'] ?? 'false',
    VITE_E2E: '',
  };
}

/** What a build has to be told, or null when it has been told all. */
export function missingSettingMessage(settings: BuildSettings): string | null {
  const name = REQUIRED.find((required) => !settings[required]?.trim());
  if (!name) return null;
  return `Не задана переменная окружения ${name} — скопируйте .env.local.example в .env.local и заполните значения`;
}

/** What a build finds out by itself when it is not told. */
export function defaultSettings(): BuildSettings {
  return {
    VITE_BUILD_ENV: 'production',
    VITE_APP_REVISION: currentRevision(),
    VITE_BUILD_TIME: new Date().toISOString(),
  };
}

/** Empty outside a repository. */
export function currentRevision(): string {
  const git = spawnSync('git', ['rev-parse', 'HEAD'], { encoding: 'utf8' });
  return git.status === 0 ? git.stdout.slice(0, 7) : '';
}
