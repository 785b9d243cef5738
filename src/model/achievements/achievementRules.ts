/*
 * Defines the achievements as data: their groups, the thresholds of the levelled ones and the
 * Russian texts that explain them. The id types are derived from the tables, and `isLeveled`
 * splits the ids into levelled and one-time. `Achievement` is the computed state of one of them
 * for a client, which achievementSteps turns into the next step.
 */
import type { LocalDate } from '@/model/records/values';

export const ACHIEVEMENT_GROUPS = [
  { id: 'regularity', title: 'Регулярность' },
  { id: 'strength', title: 'Сила' },
  { id: 'journey', title: 'Путь' },
] as const;

type AchievementGroup = (typeof ACHIEVEMENT_GROUPS)[number]['id'];
export type AchievementIcon = 'check' | 'zap' | 'trend' | 'calendar' | 'target';

/**
 * Thresholds rise within each list. The rule texts below repeat these numbers by hand, so a
 * changed level has to be changed there too; tonnage counts in tonnes, so its first level is 1000
 * kg.
 */
export const ACHIEVEMENT_LEVELS = {
  workouts: [10, 25, 50, 100, 250, 500],
  weeks: [4, 8, 12, 26, 52],
  months: [1, 3, 6, 12, 24],
  records: [1, 10, 50, 100, 250, 500],
  tonnage: [1, 10, 50, 100, 250, 500],
} as const;

export type LeveledAchievementId = keyof typeof ACHIEVEMENT_LEVELS;

/**
 * Checks the entries of ACHIEVEMENT_RULES without widening their keys, which AchievementId needs.
 */
interface AchievementRule {
  readonly group: AchievementGroup;
  readonly title: string;
  /** The medal of a levelled achievement shows its number instead. */
  readonly icon: AchievementIcon | null;
  /**
   * Russian text that tells the client how to earn it; nothing is computed from it.
   */
  readonly rule: string;
}

/**
 * An entry that also has a key in ACHIEVEMENT_LEVELS sets its icon to null, and a one-time
 * achievement names one. Adding a levelled achievement takes an entry in both tables.
 */
export const ACHIEVEMENT_RULES = {
  workouts: {
    group: 'regularity',
    title: 'Тренировки',
    icon: null,
    rule: 'Проведённые тренировки — с тренером и свои: 10, 25, 50, 100, 250, 500.',
  },
  weeks: {
    group: 'regularity',
    title: 'Недели подряд',
    icon: null,
    rule: 'Каждую неделю хотя бы одна тренировка: 4, 8, 12, 26, 52 недели подряд. Перерыв обрывает серию, лучшая серия запоминается.',
  },
  months: {
    group: 'journey',
    title: 'С тренером',
    icon: null,
    rule: 'Сколько месяцев вы занимаетесь: 1, 3, 6, 12, 24.',
  },
  records: {
    group: 'strength',
    title: 'Рекорды',
    icon: null,
    rule: 'Новые личные рекорды во всех упражнениях: 1, 10, 50, 100, 250, 500.',
  },
  tonnage: {
    group: 'strength',
    title: 'Поднято всего',
    icon: null,
    rule: 'Сумма «вес × повторы» всех подходов: 1, 10, 50, 100, 250, 500 тонн.',
  },
  'first-pullup': {
    group: 'strength',
    title: 'Первое подтягивание',
    icon: 'check',
    rule: 'Первое подтягивание без помощи тренажёра.',
  },
  'club-100': {
    group: 'strength',
    title: '100 кг',
    icon: 'zap',
    rule: '100 кг в приседе, жиме лёжа или становой тяге.',
  },
  'squat-bodyweight': {
    group: 'strength',
    title: 'Присед с весом тела',
    icon: 'trend',
    rule: 'Приседание со штангой весом не меньше вашего веса тела — по последнему анализу или замеру.',
  },
  'deadlift-1-5': {
    group: 'strength',
    title: 'Становая: полтора веса',
    icon: 'trend',
    rule: 'Становая тяга с весом в полтора раза больше веса тела.',
  },
  'bench-bodyweight': {
    group: 'strength',
    title: 'Жим: свой вес',
    icon: 'trend',
    rule: 'Жим лёжа с весом не меньше веса тела.',
  },
  double: {
    group: 'strength',
    title: 'Вдвое больше',
    icon: 'trend',
    rule: 'Рабочий вес в упражнении стал вдвое больше, чем на первой тренировке.',
  },
  'own-workout': {
    group: 'journey',
    title: 'Своя тренировка',
    icon: 'calendar',
    rule: 'Первая тренировка, которую вы составили и провели сами.',
  },
  goal: {
    group: 'journey',
    title: 'Цель по составу тела',
    icon: 'target',
    rule: 'Достигнута цель по составу тела, которую поставили вы или тренер.',
  },
} as const satisfies Record<string, AchievementRule>;

export type AchievementId = keyof typeof ACHIEVEMENT_RULES;

/**
 * `target` and `value` share a unit, so their difference is what remains: target 25 and value 18
 * leave 7 workouts. A null target makes `achievementStep` return null.
 */
export interface Achievement {
  readonly id: AchievementId;
  readonly group: AchievementGroup;
  /** The highest level reached; a one-time achievement has none. */
  readonly level: number | null;
  readonly earnedOn: LocalDate | null;
  /** Null when nothing is left to reach. */
  readonly target: number | null;
  /** What is shown against the target. */
  readonly value: number;
  /** The client's goals in words, on `goal` only. */
  readonly note?: string;
}

/**
 * Narrows the id for the compiler as well. Since a type guard must narrow to a part of its
 * parameter's type, a level list without a matching rule does not compile. For example, 'weeks'
 * gives true and 'goal' false.
 */
export function isLeveled(id: AchievementId): id is LeveledAchievementId {
  return id in ACHIEVEMENT_LEVELS;
}
