/*
 * Words the warning before a deletion from the mode and usage that `exerciseDeletion.ts` works
 * out; only a `blocked` exercise has its places listed.
 */
import type { ExerciseDeletionMode, ExerciseUsage } from './exerciseDeletion';

const HOW_TO_RESTORE = 'Вернуть его можно в разделе «Скрытые».';

export function exerciseDeletionText(mode: ExerciseDeletionMode, usage: ExerciseUsage): string {
  switch (mode) {
    case 'builtin':
      return `Встроенное упражнение уйдёт из библиотеки и выбора упражнения. ${HOW_TO_RESTORE}`;
    case 'delete':
      // Null doesn't count as use, so an exercise that clients may still do alone arrives here
      // too, and the text has to cover both outcomes.
      return usage.byClients === null
        ? 'Вы его нигде не используете. Если клиенты делают его сами, оно только скроется, а иначе будет удалено безвозвратно.'
        : 'Упражнение нигде не используется — будет удалено безвозвратно.';
    case 'blocked':
      return `Упражнение используется ${placesText(usage)} — оно уйдёт из библиотеки и выбора, а история тренировок сохранится. ${HOW_TO_RESTORE}`;
  }
}

/**
 * Executions are named only without sets, and clients only without either: 2 days, 2 sets and 1
 * execution give «в программах (2) и в записанных подходах (2)».
 */
function placesText({ programDays, sets, executions, byClients }: ExerciseUsage): string {
  const places = programDays > 0 ? [`в программах (${programDays})`] : [];
  if (sets > 0) places.push(`в записанных подходах (${sets})`);
  else if (executions > 0) places.push(`в тренировках (${executions})`);
  else if (byClients) places.push('в самостоятельных тренировках клиентов');
  return places.join(' и ');
}
