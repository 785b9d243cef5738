import { normalizeSearchText } from '@/core/text/searchText';
import type { Exercise } from '@/model/records/exercise';
import type { ExerciseExecution } from '@/model/records/workout';
import { memoized } from '@/model/slices/memoized';
import { isCardioExercise } from '@/model/workouts/sets/cardio';
import type { NotebookExercise } from './notebookAnswer';

/** The exercises that a line of weights and repetitions can be about. */
export const notebookCandidates = memoized((exercises: readonly Exercise[]): readonly Exercise[] =>
  exercises.filter((exercise) => !exercise.hidden && !isCardioExercise(exercise)),
);

/** From a normalised notebook name to the exercise that it was last imported as. */
export function learnedNotebookMatches(executions: readonly ExerciseExecution[]): Map<string, string> {
  const learned = new Map<string, string>();
  for (const { notebookName, exerciseId } of executions) {
    if (notebookName) learned.set(normalizeNotebookExerciseName(notebookName), exerciseId);
  }
  return learned;
}

export function normalizeNotebookExerciseName(text: string): string {
  return normalizeSearchText(text)
    .replace(/[.\s]+/g, ' ')
    .replaceAll('( ', '(')
    .replaceAll(' )', ')')
    .trim();
}

interface Candidate {
  readonly exercise: Exercise;
  readonly name: string;
  readonly group: string;
  readonly words: readonly string[];
}

const describeCandidates = memoized((exercises: readonly Exercise[]) =>
  notebookCandidates(exercises).map((exercise): Candidate => {
    const name = normalizeNotebookExerciseName(exercise.name);
    const group = normalizeNotebookExerciseName(exercise.muscleGroup);
    return { exercise, name, group, words: name.split(WORD_BREAK).filter(Boolean) };
  }),
);

/** What the coach chose before, else what the server suggests, else the one name that fits best. */
export function matchNotebookExercise(
  read: Pick<NotebookExercise, 'name' | 'full' | 'match'>,
  exercises: readonly Exercise[],
  learnedMatches: ReadonlyMap<string, string>,
): Exercise | null {
  const short = normalizeNotebookExerciseName(read.name);
  const full = normalizeNotebookExerciseName(read.full ?? '');
  const suggestion = normalizeNotebookExerciseName(read.match ?? '');
  if (!short && !full) return null;

  const candidates = describeCandidates(exercises);
  // An exercise that an earlier import made out of this very name is only the last resort.
  const isNotebookMade = ({ exercise, name }: Candidate) =>
    exercise.source === 'custom' && (name === short || (full !== '' && name === full));
  const proper = candidates.filter((candidate) => !isNotebookMade(candidate));
  const isLearned = ({ exercise }: Candidate) => exercise.id === learnedMatches.get(short);

  const found =
    proper.find(isLearned) ??
    candidates.find(({ name }) => suggestion !== '' && name === suggestion) ??
    bestFit(full, proper) ??
    bestFit(short, proper) ??
    candidates.find(isLearned) ??
    candidates.find(isNotebookMade);
  return found?.exercise ?? null;
}

/** Every word of the text begins a word of the name; words in brackets only break ties. A tie that stays is no fit. */
function bestFit(text: string, candidates: readonly Candidate[]): Candidate | undefined {
  const words = wordsOf(text.replace(BRACKETED, ' '));
  if (words.length === 0) return undefined;
  const same = candidates.find(({ name }) => name === text);
  if (same || candidates.some(({ group }) => group === text)) return same;

  const extraWords = wordsOf((text.match(BRACKETED) ?? []).join(' '));
  const begins = (candidate: Candidate) => (word: string) => candidate.words.some((own) => own.startsWith(word));
  const score = (candidate: Candidate) => extraWords.filter(begins(candidate)).length;
  const compare = (a: Candidate, b: Candidate) => score(b) - score(a) || a.words.length - b.words.length;
  const [best, second] = candidates.filter((candidate) => words.every(begins(candidate))).sort(compare);
  return best && second && compare(best, second) === 0 ? undefined : best;
}

const WORD_BREAK = /[ ()-]/;
const BRACKETED = /\([^)]*\)/g;

function wordsOf(text: string): string[] {
  return text.split(WORD_BREAK).filter((word) => word.length >= 2);
}
