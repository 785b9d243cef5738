import './ExerciseNumber.css';

/** An exercise's place in its workout, from 1. */
export function ExerciseNumber({ number }: { readonly number: number }) {
  return <span className="exercise-number">{number}</span>;
}
