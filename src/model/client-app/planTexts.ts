/*
 * Words a client's session plan in Russian: a notice when there is no plan to show, a line for the
 * planned sets of a row, and a note on where the weights come from. The three are independent and
 * keep no state; the set line leans on a small helper that writes one load.
 */
import { formatNumberRu } from '@/core/text/numbers';
import { cardioPlanText, formatExercisePlanShort } from '@/model/chat/chatExercise';
import type { DropSet } from '@/model/records/setPlan';
import type { ClientPlanExercise, MissingPlan } from './sessionPlan';

const ASK_WHICH_PLAN = 'Спросите тренера, по какому плану заниматься.';
const FROM_LAST_WORKOUT = 'Вес — с последней тренировки, на которой вы делали это упражнение';

export function planKindNotice(plan: MissingPlan): { readonly title: string; readonly text: string } {
  // There is no default branch, so a new kind of missing plan does not compile until it has its
  // texts.
  switch (plan.kind) {
    case 'not-planned':
      return {
        title: 'План не расписан',
        text: 'Тренер назначил время, но не выбрал упражнения. Спросите тренера, что делать на этом занятии.',
      };
    case 'program-unavailable':
      return {
        title: 'План этого занятия пока не виден',
        text: `Тренер назначил занятие по программе, но она вам ещё не открыта. ${ASK_WHICH_PLAN}`,
      };
    case 'plan-changed':
      return {
        title: 'План этого занятия недоступен',
        text: `Тренер изменил программу после того, как назначил занятие. ${ASK_WHICH_PLAN}`,
      };
    case 'empty-day':
      return {
        title: `${plan.dayName}: упражнений пока нет`,
        text: 'Тренер ещё не расписал этот день. Хотите подготовиться заранее — напишите тренеру.',
      };
  }
}

/** «3 × 8-12 · 60 кг»; set by set where one line would hide a difference. */
export function plannedSetsText(row: Pick<ClientPlanExercise, 'sets' | 'reps' | 'weight' | 'plannedSets'>): string {
  const { plannedSets = [] } = row;
  const cardio = cardioPlanText(plannedSets);
  if (cardio !== null) return cardio;
  // Differing reps alone do not count: 8 and 6 at 62.5 kg still fit one line. A drop set does, and
  // so does a weight unlike the first, also a missing one.
  const isUneven = plannedSets.some(({ weight, drops }) => drops?.length || weight !== plannedSets[0]?.weight);
  if (!isUneven) return formatExercisePlanShort(row);
  // Drops follow their own set after an arrow: «8 × 60 кг ↘ 6 × 40 кг».
  return plannedSets.map((set) => [set, ...(set.drops ?? [])].map(loadText).join(' ↘ ')).join(', ');
}

/**
 * Null without rows, or when no row has its weight from either source.
 */
export function planWeightSourceNote(rows: readonly ClientPlanExercise[]): string | null {
  const sources = new Set(rows.map(({ weightSource }) => weightSource));
  if (sources.has('history')) {
    return `${FROM_LAST_WORKOUT}${sources.has('plan') ? '; где её ещё не было — по плану тренера' : ''}.`;
  }
  return sources.has('plan')
    ? 'Вес — по плану тренера. После первой тренировки с упражнением здесь будет вес с неё.'
    : null;
}

function loadText({ reps, weight }: DropSet): string {
  // Only an undefined weight leaves the reps alone; a weight of 0 is still written out.
  return weight === undefined ? String(reps) : `${reps} × ${formatNumberRu(weight, 3)} кг`;
}
