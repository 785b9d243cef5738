/** The header `x-client-info`: the backend's journal keeps it with every change, and the history screens read it back. */
import { isUuid } from '@/core/ids/uuid';
import { isTelegramMiniApp } from '@/core/telegram/webApp';
import { APP_REVISION, APP_VERSION, BUILD_ENV, isAndroidApp } from './buildSettings';
import { getDeviceId } from './deviceId';

export interface ClientInfo {
  readonly version: string;
  readonly commit: string | null;
  readonly platform: string | null;
  readonly env: string | null;
  readonly deviceId: string | null;
}

type ClientPlatform = 'android' | 'telegram' | 'web';

/** `page` tells apart the pages of one device. */
export function clientInfoHeader(page?: string): string {
  return formatClientInfo({
    version: APP_VERSION,
    commit: APP_REVISION,
    platform: clientPlatform(),
    env: BUILD_ENV,
    deviceId: getDeviceId(),
    page,
  });
}

function clientPlatform(): ClientPlatform {
  if (isAndroidApp()) return 'android';
  return isTelegramMiniApp() ? 'telegram' : 'web';
}

/** `kestrova/14.5+3f9a1c7 (android; production; p=<page>; d=<device>)`, in the characters that a header may hold. */
export function formatClientInfo(info: ClientInfo & { readonly page?: string | undefined }): string {
  const { version, commit, platform, env, deviceId, page } = info;
  // parseClientInfo reads platform and env by their place, and deviceIdFromClientInfo looks for
  // the id at the very end, so this order must stay. Empty and null parts drop out together with
  // their separators.
  const items = [platform, env, page && `p=${page}`, deviceId && `d=${deviceId}`].filter(Boolean).join('; ');
  // With the `u` flag an emoji made of one code point turns into one question mark, not two.
  return `kestrova/${version}${commit ? `+${commit}` : ''} (${items})`.replace(/[^ -~]/gu, '?');
}

/**
 * Null when the text is missing or has another shape. A missing commit, platform, env or device id
 * alone doesn't spoil the rest.
 */
export function parseClientInfo(text: string | null | undefined): ClientInfo | null {
  const [, version, commit, list] = text?.trim().match(/^kestrova\/([^\s+()]+)(?:\+([^\s()]+))? \(([^()]*)\)$/) ?? [];
  if (version === undefined || list === undefined) return null;
  // Without the filter, `(web; d=<device>)` would give the device item as env; with it env is
  // null.
  const [platform = null, env = null] = list
    .split(';')
    .map((item) => item.trim())
    .filter((item) => item && !/^[dp]=/.test(item));
  return { version, commit: commit ?? null, platform, env, deviceId: deviceIdFromClientInfo(text) };
}

export function deviceIdFromClientInfo(text: string | null | undefined): string | null {
  // The id counts only at the end of the text, with or without the closing bracket.
  const id = text?.match(/\bd=([0-9a-fA-F-]{36})\)?$/)?.[1];
  // The pattern checks just length and characters, and even 36 hyphens fit it, so isUuid decides.
  return id && isUuid(id) ? id.toLowerCase() : null;
}
