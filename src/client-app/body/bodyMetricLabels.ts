import type { ShownBodyMetricKey } from '@/model/body/compositionMetrics';
import type { IconName } from '@/ui/icons/iconSet';

/** The metrics in the client's plain words, in the order of his tiles. */
export const BODY_METRIC_LABELS: readonly { key: ShownBodyMetricKey; name: string; icon: IconName }[] = [
  { key: 'fatPercent', name: 'Жир', icon: 'bodyFat' },
  { key: 'fatMassKg', name: 'Жировая масса', icon: 'fatMass' },
  { key: 'weightKg', name: 'Вес', icon: 'scale' },
  { key: 'muscleMassKg', name: 'Мышцы', icon: 'dumbbell' },
  { key: 'waterPercent', name: 'Вода', icon: 'drop' },
  { key: 'visceralFatLevel', name: 'Висцеральный жир', icon: 'organ' },
  { key: 'bmi', name: 'ИМТ', icon: 'person' },
  { key: 'bmrKcal', name: 'Базовый обмен', icon: 'metabolism' },
];
