/**
 * Makes the system's back gesture close what is open before it leaves the page.
 *
 * The browser's history holds one entry of ours for each open layer. Entries only carry their depth and belong to no
 * layer in particular, so layers may open and close in any order: when one closes while another opens, the history
 * isn't touched at all.
 */

import { flushSync } from 'react-dom';
import { isFiniteNumber, isRecord } from '@/core/narrow';
import { getTelegramWebApp, tryTelegram } from '@/core/telegram/webApp';

/** A move through the history that hasn't arrived by then never will: there was nowhere to go. */
const TRAVEL_LIMIT_MS = 1000;
/** A move through the history would cancel a reload that is under way. */
const UNLOAD_GRACE_MS = 5000;

const layers = new Map<number, () => void>();
let started = false;
let depth = 0;
let travelling = false;
let unloadingUntil = 0;
let timer: ReturnType<typeof setTimeout> | undefined;

/** Adds a layer; the one with the highest order is closed first. Gives the function that takes it away. */
export function addBackLayer(order: number, onBack: () => void): () => void {
  startBackHistory();
  layers.set(order, onBack);
  settleSoon();
  return () => {
    layers.delete(order);
    settleSoon();
  };
}

export function isTopBackLayer(order: number): boolean {
  return order === Math.max(...layers.keys());
}

/** Called at start-up: a reload closes every layer but keeps their entries, which would swallow back gestures. */
export function startBackHistory(): void {
  if (started) return;
  started = true;
  depth = depthOf(history.state);
  window.addEventListener('popstate', onArrival);
  window.addEventListener('beforeunload', () => {
    unloadingUntil = performance.now() + UNLOAD_GRACE_MS;
  });
  // Our entries are not places: stepping over one must not scroll the page.
  history.scrollRestoration = 'manual';
  settleSoon();
}

/** Called once Telegram's script is there. Without its button, Android's back gesture closes the whole application. */
export function startTelegramBack(): void {
  tryTelegram(() => getTelegramWebApp()?.BackButton?.onClick?.(() => history.back()));
  settleSoon();
}

function onArrival(event: PopStateEvent): void {
  const steps = travelling ? 0 : depth - depthOf(event.state);
  depth = depthOf(event.state);
  travelling = false;
  const topFirst = [...layers].sort(([a], [b]) => b - a);
  // Drawn at once, so that a layer which is still there afterwards has really refused, and gets its entry back.
  for (const [, onBack] of topFirst.slice(0, Math.max(0, steps))) flushSync(onBack);
  settleSoon();
}

function settleSoon(delay = 0): void {
  if (travelling) return;
  clearTimeout(timer);
  timer = setTimeout(settle, delay);
}

function settle(): void {
  while (depth < layers.size) history.pushState({ layerDepth: ++depth }, '');
  tryTelegram(() => getTelegramWebApp()?.BackButton?.[layers.size > 0 ? 'show' : 'hide']?.());
  if (depth === layers.size) return;
  if (performance.now() < unloadingUntil) {
    settleSoon(UNLOAD_GRACE_MS);
    return;
  }
  const target = layers.size;
  travelling = true;
  history.go(target - depth);
  timer = setTimeout(() => {
    travelling = false;
    depth = target;
    settle();
  }, TRAVEL_LIMIT_MS);
}

function depthOf(state: unknown): number {
  return isRecord(state) && isFiniteNumber(state['layerDepth']) ? state['layerDepth'] : 0;
}
