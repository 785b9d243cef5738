/** What was fixed when the application was built. Plain Node has no settings at all, and everything has its default. */
const settings: Readonly<Record<string, unknown>> = import.meta.env ?? {};

/** The empty text when the setting is missing. */
export function readBuildSetting(name: string): string {
  return String(settings[name] ?? '').trim();
}

type BuildEnv = 'production' | 'preview' | 'local';

function normalizeBuildEnv(text: string): BuildEnv {
  return text === 'production' || text === 'preview' ? text : 'local';
}

export const APP_VERSION = '14.5';
/** The short id of the commit; empty when the build was made outside a repository. */
export const APP_REVISION = readBuildSetting('VITE_APP_REVISION');
/** ISO time of the build, or empty. */
export const BUILD_TIME = readBuildSetting('VITE_BUILD_TIME');
export const BUILD_ENV = normalizeBuildEnv(readBuildSetting('VITE_BUILD_ENV'));
export const IS_E2E_BUILD = !['', 'false', '0'].includes(readBuildSetting('VITE_E2E'));

/** Whether this is the build that the Android wrapper packages. */
export function isAndroidApp(): boolean {
  return readBuildSetting('VITE_ANDROID_APP') !== 'false';
}

/** Empty where there is no page. */
export function pageOrigin(): string {
  return typeof location === 'undefined' ? '' : location.origin;
}

/** The base address of the deployment's `/api/` functions. */
export function getPublicAppOrigin(): string {
  return readBuildSetting('VITE_PUBLIC_APP_ORIGIN').replace(/\/+$/, '') || pageOrigin();
}

const BUILD_ENV_LABELS: Record<BuildEnv, string> = { production: '', preview: 'тестовая', local: 'локальная сборка' };

export function versionLabel(version: string, env: BuildEnv, builtAtLabel: string): string {
  return [version, BUILD_ENV_LABELS[env], builtAtLabel].filter(Boolean).join(' · ');
}
