/*
 * Reads and writes two on/off settings in the browser's storage under fixed keys; a change of the
 * voice setting is also announced to listeners.
 */
import { createBrowserStorage } from '@/core/storage/keyValueStorage';
import { isSwitchOn, storeSwitch } from '@/core/storage/storedValues';

const REST_TIMER_KEY = 'kestrova:rest-time:v1';
const PANEL_VOICE_KEY = 'kestrova:panel-voice:v1';
const PANEL_VOICE_EVENT = 'kestrova:panel-voice-change';

export function isRestTimerEnabled(): boolean {
  return isSwitchOn(createBrowserStorage(), REST_TIMER_KEY);
}

export function setRestTimerEnabled(on: boolean): void {
  storeSwitch(createBrowserStorage(), REST_TIMER_KEY, on);
}

export function isPanelVoiceEnabled(): boolean {
  return isSwitchOn(createBrowserStorage(), PANEL_VOICE_KEY);
}

export function setPanelVoiceEnabled(on: boolean): void {
  storeSwitch(createBrowserStorage(), PANEL_VOICE_KEY, on);
  // The browser sends 'storage' to other tabs, not to the one that wrote, so this tab needs an
  // event of its own, sent after the write so that listeners read the new value.
  window.dispatchEvent(new Event(PANEL_VOICE_EVENT));
}

/** Also hears of a change in another tab. Gives what stops listening. */
export function onPanelVoiceChange(listener: () => void): () => void {
  const listening = new AbortController();
  // The controller serves as the options object through its signal, so one abort removes both
  // listeners.
  for (const type of [PANEL_VOICE_EVENT, 'storage']) window.addEventListener(type, listener, listening);
  return () => listening.abort();
}
