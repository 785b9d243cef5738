import { pageOrigin, readBuildSetting } from './buildSettings';

const URL_SETTING = 'VITE_BACKEND_URL';
const KEY_SETTING = 'VITE_BACKEND_PUBLISHABLE_KEY';

// Live bindings: read them when a request is made, don't copy them into constants of a module.
export let BACKEND_URL = '';
export let BACKEND_PUBLISHABLE_KEY = '';
export let STORAGE_BASE_URL = '';

/**
 * The page never calls this: its backend comes from the build settings.
 * Tests and tools in Node call it once, with the address of the backend that they have started.
 */
export function pointAtBackend(backend: { readonly url: string; readonly publishableKey: string }): void {
  BACKEND_URL = backend.url === '/' ? pageOrigin() : backend.url.replace(/\/+$/, '');
  BACKEND_PUBLISHABLE_KEY = backend.publishableKey;
  STORAGE_BASE_URL = `${BACKEND_URL}/storage/v1`;
}

/** The first step of the start-up: without a backend nothing may start. */
export function requireBackendSettings(): void {
  const missing = [URL_SETTING, KEY_SETTING].find((name) => !readBuildSetting(name));
  if (missing) {
    throw new Error(
      `Не задана переменная окружения ${missing} — скопируйте .env.local.example в .env.local и заполните значения`,
    );
  }
}

pointAtBackend({ url: readBuildSetting(URL_SETTING), publishableKey: readBuildSetting(KEY_SETTING) });
