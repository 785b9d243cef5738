import { startTransition, useOptimistic } from 'react';

/** Marks the tapped tile at once; what it chooses, a chart with hundreds of points, is drawn after that. */
export function useTileChoice<Choice>(chosen: Choice, onChoose: (choice: Choice) => void) {
  const [marked, mark] = useOptimistic(chosen);
  const choose = (choice: Choice) =>
    startTransition(() => {
      mark(choice);
      onChoose(choice);
    });
  return [marked, choose] as const;
}
