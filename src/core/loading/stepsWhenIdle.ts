/** Where the browser can't tell when it is idle, the steps keep this distance, which leaves room for a frame. */
const PAUSE_MS = 20;

/**
 * Takes one short step at a time while the page has nothing else to do. Gives the function that abandons the rest.
 * Nobody waits for them, so their code may come late, or not at all.
 */
export function stepsWhenIdle(coming: Promise<Iterator<void>>): () => void {
  let isAbandoned = false;

  function schedule(steps: Iterator<void>): void {
    const takeStep = () => {
      if (!isAbandoned && !steps.next().done) schedule(steps);
    };
    // A page that animates all the time is never idle.
    if (typeof requestIdleCallback === 'function') requestIdleCallback(takeStep, { timeout: 100 });
    else setTimeout(takeStep, PAUSE_MS);
  }

  coming.then(schedule, () => {});
  return () => {
    isAbandoned = true;
  };
}
