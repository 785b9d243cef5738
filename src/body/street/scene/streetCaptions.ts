/*
 * Chooses the words for the banners of the scene and knows nothing of their timing. Some captions
 * are fixed; the others are put together from a plot or piece index, which counts from 0 while the
 * houses in the text count from 1. The timeline adds the moment, length and position.
 */
import { STREET_PLOTS, streetHouse, streetPiece, streetPlotOfPiece } from '@/body/street/streetPlots';
import { countWithPlural } from '@/core/text/plural';
import type { StreetChange } from './streetChange';

/** The words of a banner. */
export interface StreetCaption {
  readonly kicker?: string;
  readonly num?: string;
  readonly words: string;
  readonly sub: string;
}

/**
 * The key is shown as the number before the words, so the words must agree with it: «3
 * тренировки», but «5 тренировок». A streak without an entry, such as 40, gets the general words
 * in streetMilestoneCaption.
 */
const STREAK_CAPTIONS: Readonly<Record<number, StreetCaption>> = {
  3: { words: 'тренировки подряд', sub: 'Без единого пропуска — бригада вошла в ритм' },
  5: { words: 'тренировок подряд', sub: 'Стройка идёт точно по графику' },
  10: { words: 'подряд без пропусков', sub: 'Десять тренировок — ни одной трещины' },
  20: { words: 'подряд', sub: 'Так строят дома, которые стоят веками' },
  30: { words: 'подряд', sub: 'Месяцы без пропусков — это уже характер' },
  50: { words: 'подряд', sub: 'Полсотни тренировок без единой трещины' },
  100: { words: 'подряд', sub: 'Сто. Без. Пропусков.' },
};

export const REPAIR_CAPTION: StreetCaption = {
  words: 'Трещина заделана',
  sub: 'Тренировка ушла на ремонт — дальше снова строим',
};

export const BONUS_CAPTION: StreetCaption = {
  num: '×3',
  words: 'неделя без пропусков',
  sub: 'Награда: 3 детали вместо одной',
};

/** The greatest news of a change: a finished house, else a streak, else the end of a frost. */
export function streetMilestoneCaption({ houseDone, streak, resumed }: StreetChange): StreetCaption | null {
  // One change yields one milestone at most: a streak reached together with a finished house goes
  // untold.
  if (houseDone !== null) return houseDoneCaption(houseDone);
  if (streak !== null) {
    return { num: String(streak), ...(STREAK_CAPTIONS[streak] ?? { words: 'подряд', sub: 'Серия продолжается' }) };
  }
  return resumed ? { words: 'Стройка возобновлена', sub: 'Солнце снова над участком' } : null;
}

function houseDoneCaption(plot: number): StreetCaption {
  // There is no plot after the last one, and then the whole street is done. For plot 0 the caption
  // says №1 and announces №2.
  const next = STREET_PLOTS[plot + 1];
  const all = STREET_PLOTS.length;
  if (!next) return { words: 'Вся улица построена!', sub: `${all} домов — от коттеджа №1 до виллы №${all}` };
  return {
    num: `№${plot + 1}`,
    words: 'дом построен!',
    sub: `Следующий участок — №${plot + 2}: ${next.title.toLowerCase()}`,
  };
}

export function crackCaption(piece: number): StreetCaption {
  const name = streetPiece(piece).name.toLowerCase();
  return { words: 'Пропуск — трещина', sub: `Деталь «${name}» треснула. Следующая тренировка её заделает` };
}

/**
 * Takes the index of the piece that begins a house: 0 greets the first site of the street, and 60
 * gives «Дом №2».
 */
export function newSiteCaption(firstPiece: number): StreetCaption {
  const plot = streetPlotOfPiece(firstPiece);
  const { plan, title } = streetHouse(plot);
  return {
    kicker: firstPiece === 0 ? 'Поздравляем! Начинаем стройку' : 'Поздравляем! Новая стройка на вашей улице',
    words: `Дом №${plot + 1}`,
    sub: `${countWithPlural(plan.length, 'деталь', 'детали', 'деталей')}: ${title.toLowerCase()}`,
  };
}
