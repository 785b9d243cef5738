import { useMemo, useState } from 'react';
import { ANY_EXERCISE, type ExerciseChip, type ExerciseQuery } from '@/model/exercises/exerciseSearch';
import type { MuscleId } from '@/model/exercises/tables/muscleTable';

/** What is searched for. A chip and a muscle exclude each other. The operations keep their identity. */
export function useExerciseQuery() {
  const [query, setQuery] = useState(ANY_EXERCISE);
  const operations = useMemo(() => {
    const refine = (change: Partial<ExerciseQuery>) => setQuery((now) => ({ ...now, ...change }));
    return {
      refine,
      chooseChip: (chip: ExerciseChip) => refine({ chip, muscle: null }),
      chooseMuscle: (muscle: MuscleId | null) => refine({ chip: 'all', muscle }),
    };
  }, []);
  return { query, ...operations };
}
