/*
 * Turns the build settings into a label for messages and a record for display.
 */
import { APP_REVISION, APP_VERSION, BUILD_TIME } from '@/core/config/buildSettings';

interface BuildRecord {
  readonly id: string;
  readonly builtAtLabel: string | null;
  readonly isLocal: boolean;
  readonly isKnown: boolean;
}

/** Tells the developer on which build something happened. */
export function buildLabel(): string {
  return `${APP_VERSION} · ${describeBuild(APP_REVISION, BUILD_TIME).id}`;
}

/**
 * A blank commit becomes an unknown build, and one starting with local@ hides the rest of its id.
 * Without a time zone the runtime's own is used.
 */
export function describeBuild(commit: string, builtAt = '', timeZone?: string): BuildRecord {
  const id = commit.trim();
  const isLocal = id.startsWith('local@');
  // Text that is no date gives an invalid Date instead of throwing, and its NaN time turns the
  // label into null.
  const moment = new Date(builtAt);
  return {
    id: isLocal ? 'локальная сборка' : id || 'неизвестна',
    builtAtLabel: Number.isNaN(moment.getTime())
      ? null
      : moment.toLocaleString('ru-RU', { dateStyle: 'short', timeStyle: 'short', timeZone }),
    isLocal,
    isKnown: id !== '',
  };
}
