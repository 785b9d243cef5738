/** In a split stance the rear leg is always the left one. */
export const MUSCLE_NAMES = {
  quad: 'Квадрицепсы',
  glute: 'Ягодичные',
  ham: 'Задняя поверхность бедра',
  add: 'Приводящие',
  calf: 'Икроножные',
  abs: 'Пресс',
  obl: 'Косые мышцы живота',
  erector: 'Разгибатели спины',
  lat: 'Широчайшие',
  trap: 'Трапеции',
  pec: 'Грудные',
  delt: 'Дельты',
  bic: 'Бицепс',
  tri: 'Трицепс',
  fore: 'Предплечья',
  quadRear: 'Квадрицепс задней ноги',
  calfRear: 'Икроножная задней ноги',
  gmed: 'Средняя ягодичная',
} as const;

export type MuscleKey = keyof typeof MUSCLE_NAMES;

/** A muscle is a prime mover, assists, or holds. */
const ROLES = ['P', 'A', 'H'] as const;
type Role = (typeof ROLES)[number];

export const ROLE_PALETTE: Readonly<Record<Role, string>> = { P: '#ff5a36', A: '#ff9d4a', H: '#f5c542' };

/** It glows with `base` at rest and gains `gain` at full effort. */
type MuscleWork = readonly [role: Role, base: number, gain: number];
export type Muscles = Readonly<Partial<Record<MuscleKey, MuscleWork>>>;

export const P = (base: number, gain: number): MuscleWork => ['P', base, gain];
export const A = (base: number, gain: number): MuscleWork => ['A', base, gain];
export const H = (base: number, gain: number): MuscleWork => ['H', base, gain];

const isMuscleKey = (key: string): key is MuscleKey => Object.hasOwn(MUSCLE_NAMES, key);

/** By role, and within a role as they are listed. */
export function musclesByRole(muscles: Muscles): { key: MuscleKey; role: Role }[] {
  const keys = Object.keys(muscles).filter(isMuscleKey);
  return ROLES.flatMap((role) => keys.filter((key) => muscles[key]?.[0] === role).map((key) => ({ key, role })));
}

export function muscleActivation([, base, gain]: MuscleWork, load: number): number {
  return Math.min(1, base + gain * load);
}
