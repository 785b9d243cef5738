/*
 * Renders a colour legend for an exercise's muscles: the technique found by id names them, and
 * each one's role picks the colour of its swatch.
 */
import { MUSCLE_NAMES, musclesByRole, ROLE_PALETTE } from './technique/muscles';
import { findTechniqueSpec } from './technique/techniqueTable';
import './ExerciseAnimationNotes.css';

/** The muscles that glow in the animation, each in the colour it has there. */
export function ExerciseAnimationNotes({ exerciseId }: { readonly exerciseId: string | undefined }) {
  const spec = findTechniqueSpec(exerciseId);
  // An id without a technique gets no list, just as it gets no animation.
  if (!spec) return null;
  return (
    <ul className="exercise-animation-notes" data-testid="exercise-animation-notes">
      {musclesByRole(spec.muscles).map(({ key, role }) => (
        <li key={key}>
          <span
            className="exercise-animation-notes__swatch"
            style={{ background: ROLE_PALETTE[role] }}
            aria-hidden="true"
          />
          {MUSCLE_NAMES[key]}
        </li>
      ))}
    </ul>
  );
}
