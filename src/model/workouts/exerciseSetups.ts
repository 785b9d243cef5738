import { isRecord, isText, listOf } from '@/core/narrow';
import type { ExerciseSetup } from '@/model/records/exercise';

export const SETUP_PART_WORDS = ['Седло', 'Спинка', 'Подушка', 'Валик', 'Рукоять'] as const;

export const MAX_SETUP_LENGTH = 200;

export function normalizeSetupText(text: string): string {
  // Half of an emoji left by the cut is no valid text: the backend would refuse the whole save.
  const cut = text.replace(/\s+/g, ' ').trim().slice(0, MAX_SETUP_LENGTH);
  return cut.replace(/[\ud800-\udbff]$/, '').trimEnd();
}

export function findExerciseSetupText(
  setups: readonly ExerciseSetup[],
  clientId: string,
  exerciseId: string,
): string | null {
  return setups.find((note) => note.clientId === clientId && note.exerciseId === exerciseId)?.setup || null;
}

/** A tap on a quick word; the number is typed after it: «Седло 5, спинка 3». */
export function appendSetupPart(current: string, word: string): string {
  const text = current.trimEnd();
  return text === '' ? `${word} ` : `${text.replace(/,$/, '')}, ${word.toLowerCase()} `;
}

/** The newest note for each client and exercise. */
export function normalizeExerciseSetups(value: unknown): ExerciseSetup[] {
  const newest = new Map<string, ExerciseSetup>();
  for (const note of listOf(value).flatMap((item) => readSetup(item) ?? [])) {
    const key = `${note.clientId}:${note.exerciseId}`;
    if (note.updatedAt >= (newest.get(key)?.updatedAt ?? '')) newest.set(key, note);
  }
  return [...newest.values()];
}

function readSetup(value: unknown): ExerciseSetup | null {
  if (!isRecord(value)) return null;
  const { clientId, exerciseId, setup, updatedAt } = value;
  if (!isText(clientId) || !clientId || !isText(exerciseId) || !exerciseId || !isText(setup)) return null;
  return { clientId, exerciseId, setup: normalizeSetupText(setup), updatedAt: isText(updatedAt) ? updatedAt : '' };
}
