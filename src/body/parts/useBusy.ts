import { useState } from 'react';

/** Whether a piece of work is under way, for a form that locks its fields meanwhile. A failure is passed on. */
export function useBusy(): [busy: boolean, during: (work: () => unknown) => Promise<void>] {
  const [busy, setBusy] = useState(false);
  async function during(work: () => unknown) {
    setBusy(true);
    try {
      await work();
    } finally {
      setBusy(false);
    }
  }
  return [busy, during];
}
