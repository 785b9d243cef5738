import { createBrowserStorage, type KeyValueStorage } from '@/core/storage/keyValueStorage';
import { isSwitchOn, readText, storeSwitch, storeText } from '@/core/storage/storedValues';
import { hapticRestOver } from './haptics';

export const REST_ALERT_STORAGE_KEY = 'kestrova:rest-alert:v1';
export const REST_ALERT_VOLUME_STORAGE_KEY = 'kestrova:rest-alert-volume:v1';

const MEDIUM = { level: 'medium', label: 'Средне', gain: 0.25 } as const;
export const REST_ALERT_VOLUMES = [
  { level: 'quiet', label: 'Тихо', gain: 0.08 },
  MEDIUM,
  { level: 'loud', label: 'Громко', gain: 0.9 },
] as const;
export type RestAlertVolume = (typeof REST_ALERT_VOLUMES)[number]['level'];

export function isRestAlertEnabled(storage = createBrowserStorage()): boolean {
  return isSwitchOn(storage, REST_ALERT_STORAGE_KEY);
}

export function setRestAlertEnabled(on: boolean, storage = createBrowserStorage()): void {
  storeSwitch(storage, REST_ALERT_STORAGE_KEY, on);
}

export function readRestAlertVolume(storage: KeyValueStorage): RestAlertVolume {
  return volumeOf(readText(storage, REST_ALERT_VOLUME_STORAGE_KEY)).level;
}

export function writeRestAlertVolume(storage: KeyValueStorage, level: RestAlertVolume): void {
  storeText(storage, REST_ALERT_VOLUME_STORAGE_KEY, level);
}

export function restAlertGain(level: string): number {
  return volumeOf(level).gain;
}

function volumeOf(level: string | null) {
  return REST_ALERT_VOLUMES.find((volume) => volume.level === level) ?? MEDIUM;
}

/** True on the one tick of a rest timer on which the rest becomes long enough. */
export function restTimerReachedTarget(
  previousSec: number | null | undefined,
  elapsedSec: number,
  targetSec: number | null | undefined,
): boolean {
  if (typeof previousSec !== 'number' || typeof targetSec !== 'number' || targetSec <= 0) return false;
  return previousSec < targetSec && elapsedSec >= targetSec;
}

export function playRestAlert(gain: number = MEDIUM.gain): void {
  hapticRestOver();
  playRestBeep(gain);
}

/** Lets a person hear a level while he chooses it: the beeps without the vibration. */
export function previewRestAlertVolume(gain: number): void {
  playRestBeep(gain);
}

export function playRestBeep(gain: number): void {
  try {
    const audio = new AudioContext();
    // A page may hold only a few contexts.
    setTimeout(() => audio.close().catch(() => undefined), 600);
    for (const delay of [0, 0.18]) scheduleBeep(audio, audio.currentTime + delay, gain);
  } catch {
    // A device without sound stays silent; the timer on the screen still tells.
  }
}

/** An exponential ramp can neither start at zero nor reach it. */
const SILENCE = 0.0001;

function scheduleBeep(audio: AudioContext, start: number, gain: number): void {
  const tone = audio.createOscillator();
  const volume = audio.createGain();
  tone.type = 'sine';
  tone.frequency.value = 880;
  volume.gain.setValueAtTime(SILENCE, start);
  volume.gain.exponentialRampToValueAtTime(gain, start + 0.02);
  volume.gain.exponentialRampToValueAtTime(SILENCE, start + 0.14);
  tone.connect(volume).connect(audio.destination);
  tone.start(start);
  tone.stop(start + 0.15);
}
