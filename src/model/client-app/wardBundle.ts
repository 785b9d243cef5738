import { NONE } from '@/model/slices/sliceIndex';
import type { WorkoutRecords } from '@/model/workouts/workoutRecords';
import type { LinkedBundle, Ward } from './clientBundle';

/** The viewer's bundle with the ward's training in place of his own, so that the same screens can show it. */
export function wardViewBundle(viewer: LinkedBundle, ward: Ward, history: WorkoutRecords): LinkedBundle {
  return {
    ...viewer,
    ...history,
    client: {
      ...ward,
      status: 'active',
      initials: '',
      color: '',
      goal: '',
      phone: '',
      sessionsLeft: 0,
      programId: null,
      joinedAt: '',
      tags: NONE,
    },
    clientWorkouts: NONE,
    bodyCompositionAnalyses: NONE,
    bodyCompositionGoals: NONE,
    bodyMeasurements: NONE,
    exerciseGoals: NONE,
  };
}
