/*
 * Makes body analyses, tape measurements and fat goals for the generated clients. For each
 * measured person it draws a height and a starting build, then steps through the days and derives
 * both records of a day from one `Body`, so that weight and girths tell the same story. Days are
 * offsets from today, negative in the past.
 */
import { roundTo } from '@/core/arithmetic';
import type { AppState } from '@/model/records/appState';
import type { BodyCompositionAnalysis, BodyMeasurement, BodyRecord } from '@/model/records/body';
import type { BodyCompositionGoal } from '@/model/records/goal';
import type { Person } from './people';
import { instantAt, type Scene } from './scene';

type BodyData = Pick<AppState, 'bodyCompositionAnalyses' | 'bodyMeasurements' | 'bodyCompositionGoals'>;

interface Body {
  readonly isMale: boolean;
  readonly heightM: number;
  readonly leanKg: number;
  readonly fatKg: number;
}

/** Two clients of three are measured, about every six weeks: they slowly lose fat and gain muscle. */
export function bodyData(scene: Scene, persons: readonly Person[]): BodyData {
  const { chance } = scene;
  const bodyCompositionAnalyses: BodyCompositionAnalysis[] = [];
  const bodyMeasurements: BodyMeasurement[] = [];
  const bodyCompositionGoals: BodyCompositionGoal[] = [];

  // Skips the indexes 2, 5, 8 and so on.
  for (const { card, from, until } of persons.filter((_, index) => index % 3 !== 2)) {
    const isMale = card.gender === 'male';
    const heightM = (isMale ? chance.between(172, 188) : chance.between(160, 175)) / 100;
    // Lean mass follows from height: a man of 1.80 m starts with 3.24 × 19.5 ≈ 63.2 kg.
    const [lean, fat] = [heightM ** 2 * (isMale ? 19.5 : 16), chance.between(19, 28)];
    // Stops before today or before the person's last day, whichever is earlier. Each gap is drawn
    // anew.
    for (let offset = from; offset < Math.min(until, 0); offset += chance.between(35, 49)) {
      // Starts at 0 and nears 1 without reaching it. After 400 days it is about 0.63, which means
      // a quarter less fat and 4.4% more lean mass.
      const progress = 1 - Math.exp((from - offset) / 400);
      const fatKg = fat * (1 - progress * 0.4) + chance.between(-5, 5) / 10;
      const body = { isMale, heightM, leanKg: lean * (1 + progress * 0.07), fatKg };
      const measuredOn = scene.day(offset);
      const record = { clientId: card.id, measuredOn, createdAt: instantAt(measuredOn, '11:00') };
      bodyCompositionAnalyses.push(analysis({ id: chance.id('bca'), ...record }, body));
      bodyMeasurements.push(measurement({ id: chance.id('bm'), ...record }, body));
    }
    // The goal is added even if the loop made no measurement.
    const updatedAt = instantAt(card.joinedAt, '11:00');
    bodyCompositionGoals.push({ clientId: card.id, metric: 'fatPercent', value: isMale ? 15 : 22, updatedAt });
  }
  return { bodyCompositionAnalyses, bodyMeasurements, bodyCompositionGoals };
}

/**
 * Applied last, so that rounding errors do not build up.
 */
const tenths = (value: number) => roundTo(value, 1);

/**
 * With 63.2 kg lean and 25 kg fat: weight 88.2, fat 28.3%, muscle 35.4 kg. The shares of arms,
 * legs and trunk add up to less than 1, so the parts do not sum to the whole.
 */
function analysis(record: BodyRecord, { heightM, leanKg, fatKg }: Body): BodyCompositionAnalysis {
  const weight = leanKg + fatKg;
  return {
    ...record,
    device: 'Анализатор в клубе',
    weightKg: tenths(weight),
    fatPercent: tenths((fatKg / weight) * 100),
    muscleMassKg: tenths(leanKg * 0.56),
    waterPercent: tenths((leanKg / weight) * 73),
    visceralFatLevel: Math.round(fatKg / 2.6),
    bmi: tenths(weight / heightM ** 2),
    bmrKcal: Math.round(370 + 21.6 * leanKg),
    leanRightArmKg: tenths(leanKg * 0.056),
    leanLeftArmKg: tenths(leanKg * 0.054),
    leanRightLegKg: tenths(leanKg * 0.157),
    leanLeftLegKg: tenths(leanKg * 0.155),
    leanTrunkKg: tenths(leanKg * 0.45),
    fatRightArmKg: tenths(fatKg * 0.065),
    fatLeftArmKg: tenths(fatKg * 0.067),
    fatRightLegKg: tenths(fatKg * 0.15),
    fatLeftLegKg: tenths(fatKg * 0.15),
    fatTrunkKg: tenths(fatKg * 0.51),
  };
}

/**
 * The waist depends on fat alone, the arm mostly on lean mass: the same body gives an arm of 10 +
 * 22.12 + 3 ≈ 35.1 cm.
 */
function measurement(record: BodyRecord, { isMale, leanKg, fatKg }: Body): BodyMeasurement {
  const arm = 10 + leanKg * 0.35 + fatKg * 0.12;
  const thigh = 38 + leanKg * 0.2 + fatKg * 0.35;
  return {
    ...record,
    weightKg: tenths(leanKg + fatKg),
    chestCm: tenths(55 + leanKg * 0.65 + fatKg * 0.3),
    waistCm: tenths((isMale ? 66 : 54) + fatKg * 1.05),
    bellyCm: tenths((isMale ? 68 : 60) + fatKg * 1.2),
    hipsCm: tenths((isMale ? 88 : 86) + fatKg * 0.65),
    armRightCm: tenths(arm),
    armLeftCm: tenths(arm - 0.4),
    thighRightCm: tenths(thigh),
    thighLeftCm: tenths(thigh - 0.3),
  };
}
