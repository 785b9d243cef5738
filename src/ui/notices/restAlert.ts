import { createBrowserStorage, type KeyValueStorage } from '@/core/storage/keyValueStorage';
import { isSwitchOn, readText, storeSwitch, storeText } from '@/core/storage/storedValues';
import { hapticRestOver } from './haptics';

const REST_ALERT_STORAGE_KEY = 'kestrova:rest-alert:v1';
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
  void playRestBeep(gain);
}

/** Lets a person hear a level while he chooses it: the beeps without the vibration. */
export function previewRestAlertVolume(gain: number): void {
  void playRestBeep(gain);
}

const BEEPS_MS = 600;
let output: AudioContext | undefined;
let isOpen = false;
let silencing: ReturnType<typeof setTimeout>;

/**
 * Opens the sound with the next tap. On an iPhone a page may sound by itself, as at the end of a rest, only through an
 * output that a tap has opened. Gives what calls it off.
 */
export function openSoundWithNextTap(): () => void {
  const listening = new AbortController();
  const stop = () => listening.abort();
  const open = () => openOutput().then(stop, stop);
  // After the tap has been answered: the first output of a page takes a while.
  const onTap = () => setTimeout(open);
  if (!isOpen) window.addEventListener('click', onTap, { capture: true, signal: listening.signal });
  return stop;
}

async function playRestBeep(gain: number): Promise<void> {
  try {
    const asked = Date.now();
    const audio = await openOutput();
    // Where sound is still refused, the next tap would let it out long after the rest.
    if (Date.now() - asked > BEEPS_MS) return;
    for (const delay of [0, 0.18]) scheduleBeep(audio, audio.currentTime + delay, gain);
  } catch {
    // A device without sound stays silent; the timer on the screen still tells.
  }
}

/** One for the page, which may hold only a few. It rests between the signals. */
async function openOutput(): Promise<AudioContext> {
  output ??= new AudioContext();
  const audio = output;
  await audio.resume();
  isOpen = true;
  clearTimeout(silencing);
  silencing = setTimeout(() => audio.suspend().catch(() => undefined), BEEPS_MS);
  return audio;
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
