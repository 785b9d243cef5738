/**
 * A part of the application that is loaded on first use, or ahead of it. Unlike React's `lazy`, one that has arrived is
 * drawn in the same frame, and one that failed can be asked for again.
 */
import { lazyWithReloadGuard, withoutReloadGuard } from '@/core/config/staleBuildGuard';
import { loadMissedStylesheets } from './missedStylesheets';
import { type Loaded, useLoaded } from './useLoaded';

const IDLE_WAIT_MS = 1500;

export interface LazyPart<Module> {
  arrived(): Module | undefined;
  load(): Promise<Module>;
  /** Never fails: the part is asked for again when it is needed. */
  preload(): Promise<Module | undefined>;
}

export function lazyPart<Module>(importPart: () => Promise<Module>): LazyPart<Module> {
  let arrived: Module | undefined;
  const keep = (module: Module) => {
    arrived = module;
    return module;
  };
  const importWithStyles = () => loadMissedStylesheets().then(importPart);
  return {
    arrived: () => arrived,
    load: () => keepLineFreeFor(lazyWithReloadGuard(importWithStyles)()).then(keep),
    preload: () => withoutReloadGuard(importWithStyles).then(keep, () => undefined),
  };
}

export function useLazyPart<Module>(part: LazyPart<Module>, wanted = true): Loaded<Module> {
  const arrived = part.arrived();
  const loading = useLoaded(wanted && !arrived ? part.load : null);
  return arrived ? { ...loading, value: arrived } : loading;
}

/** Whatever is asked for ahead comes one by one: on a slow line a tapped screen would otherwise wait for all of it. */
let partsAhead: Promise<unknown> = Promise.resolve();
/** Ends when nobody waits for a part any more. Until then nothing further is asked for ahead. */
let awaitedParts: Promise<unknown> = Promise.resolve();

function keepLineFreeFor<Module>(loading: Promise<Module>): Promise<Module> {
  awaitedParts = Promise.allSettled([awaitedParts, loading]);
  return loading;
}

/** So that the parts still open after the network has gone. Gives the function that calls it off. */
export function preloadWhenIdle(...parts: readonly LazyPart<unknown>[]): () => void {
  let isCalledOff = false;
  const cancel = whenIdle(() => {
    for (const part of parts)
      partsAhead = partsAhead.then(() => awaitedParts).then(() => isCalledOff || part.preload());
  });
  return () => {
    isCalledOff = true;
    cancel();
  };
}

function whenIdle(work: () => void): () => void {
  // Safari tells of no idle time.
  if (typeof requestIdleCallback !== 'function') {
    const timer = setTimeout(work, IDLE_WAIT_MS);
    return () => clearTimeout(timer);
  }
  const request = requestIdleCallback(work, { timeout: IDLE_WAIT_MS });
  return () => cancelIdleCallback(request);
}
