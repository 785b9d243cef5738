/*
 * Holds the fixed order, titles and colours of the export's sections, and tells which sections
 * have data and what one line sums each of them up. The id type and the keys of both lookup
 * objects follow from one id list, so a new id does not compile until it has its colours, its
 * lists and its summary. The summary takes its totals from computeExportTotals, so the same
 * definitions of paid money and attendance hold here as there.
 */
import type { ExportData } from './exportData';
import { countWithPluralRu, formatRu } from './exportTexts';
import { computeExportTotals } from './exportTotals';

/** In the order of the screen's rows and of the sheets. */
export const EXPORT_SECTION_IDS = ['finance', 'workouts', 'visits', 'health', 'progress'] as const;

export type ExportSectionId = (typeof EXPORT_SECTION_IDS)[number];

/** The colours are those of the file, six hex digits each: no theme reaches them. */
export interface ExportSection {
  readonly title: string;
  readonly color: string;
  readonly dark: string;
  readonly tint: string;
}

export const EXPORT_SECTIONS: Readonly<Record<ExportSectionId, ExportSection>> = {
  finance: { title: 'Финансы', color: '10B981', dark: '0B7A55', tint: 'E7F7EF' },
  workouts: { title: 'Тренировки', color: '4A7DFF', dark: '2453C9', tint: 'EAF0FF' },
  visits: { title: 'Посещения', color: 'F59E0B', dark: 'A75A06', tint: 'FFF3DC' },
  health: { title: 'Здоровье', color: '8B5CF6', dark: '6232D9', tint: 'F1EBFF' },
  progress: { title: 'Прогресс', color: 'D4AF37', dark: '8C6A12', tint: 'FBF4DC' },
};

export const COVER_TITLE = 'Обзор';

/**
 * A section is present as soon as one of its lists has a row: packs alone are enough for finance.
 * Filtering the id list, not the keys of the lookup, keeps the sections in their fixed order.
 */
export function exportSectionsWithData(data: ExportData): ExportSectionId[] {
  const lists = {
    finance: [data.payments, data.packs, data.programs],
    workouts: [data.sets],
    visits: [data.visits],
    health: [data.analyses, data.measures, data.notes],
    progress: [data.exercises],
  };
  return EXPORT_SECTION_IDS.filter((id) => lists[id].some((list) => list.length > 0));
}

export function exportSectionSummary(id: ExportSectionId, data: ExportData): string {
  // With 12 visits, none of them own and 9 done, attendance is 0.75 and the visits line ends in 75
  // %. Without planned visits that part is false, and the filter at the end drops it together with
  // empty topics, so no separator is left hanging.
  const { paid, workoutsTotal, coachPlanned, attendance } = computeExportTotals(data);
  const count = countWithPluralRu;
  const parts = {
    finance: [count(data.payments.length, 'payment'), count(data.packs.length, 'pack'), `${formatRu(paid)}\u00a0₽`],
    workouts: [count(workoutsTotal, 'workout'), count(data.sets.length, 'set')],
    visits: [
      count(data.visits.length, 'visit'),
      coachPlanned > 0 && `посещаемость ${Math.round(attendance * 100)}\u00a0%`,
    ],
    health: [
      count(data.analyses.length, 'analysis'),
      count(data.measures.length, 'measure'),
      ...data.notes.map(({ topic }) => topic),
    ],
    progress: [count(data.exercises.length, 'exercise'), count(data.summary.records, 'record')],
  };
  return parts[id].filter(Boolean).join(' · ');
}
