import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { countUsageEvent } from '@/core/usage/usageRecorder';
import { EXIT_MS } from '@/ui/styles/motion';
import { useOpeningOrder } from './openingOrder';
import { ignoreTaps } from './tapGuard';
import { useBackGesture } from './useBackGesture';
import { useFocusTrap } from './useFocusTrap';

/** For each open dialog, the way to make it ignore taps for a moment. */
const openDialogGuards = new Set<() => void>();

/** What the modal and the sheet share: staying for the exit animation, the focus, Escape and the back gesture. */
export function useDialog(open: boolean, onDismiss: () => void, usage: string | undefined) {
  const panelRef = useRef<HTMLDivElement>(null);
  const [mounted, setMounted] = useState(open);
  if (open && !mounted) setMounted(true);

  useEffect(() => {
    if (open || !mounted) return;
    const timer = setTimeout(() => setMounted(false), EXIT_MS);
    return () => clearTimeout(timer);
  }, [open, mounted]);

  useEffect(() => {
    if (open && usage) countUsageEvent(usage);
  }, [open, usage]);

  const guard = useRef<Animation>(null);
  useLayoutEffect(() => {
    if (!open) return;
    const startGuard = () => {
      if (panelRef.current) guard.current = ignoreTaps(panelRef.current);
    };
    const underneath = [...openDialogGuards];
    startGuard();
    openDialogGuards.add(startGuard);
    return () => {
      openDialogGuards.delete(startGuard);
      // The second tap on a button that closed this dialog would press whatever the one under it has in that place.
      for (const restart of underneath) if (openDialogGuards.has(restart)) restart();
    };
  }, [open]);
  /** Until then every tap lands on the backdrop, which must not take it either. */
  const takesTaps = () => guard.current?.playState !== 'running';

  useFocusTrap(panelRef, open, mounted, onDismiss);
  useBackGesture(open, onDismiss, panelRef);
  const level = useKeptWhileClosing(open, useOpeningOrder(open));
  return { panelRef, mounted, level, takesTaps };
}

/** The value as it last was while open: callers forget a dialog's subject at once, and it is still in sight. */
export function useKeptWhileClosing<Value>(open: boolean, value: Value): Value {
  const [kept, setKept] = useState(value);
  if (open && !Object.is(kept, value)) setKept(value);
  return open ? value : kept;
}
