import { useState } from 'react';

interface TypedSet {
  /** The panel's key. What he has typed stays for the exercise's next open set when another device marks this one. */
  keyOf(exercise: string, setKey: string): string;
  readonly exercise: string | undefined;
  keep(exercise: string, setKey: string): void;
  forget(): void;
}

export function useTypedSet(): TypedSet {
  const [typed, setTyped] = useState<{ readonly exercise: string; readonly setKey: string } | null>(null);
  return {
    keyOf: (exercise, setKey) => (typed?.exercise === exercise ? typed.setKey : setKey),
    exercise: typed?.exercise,
    keep: (exercise, setKey) => setTyped({ exercise, setKey }),
    forget: () => setTyped(null),
  };
}
