import { defined } from '@/core/fields';
import type { ParsedBodyComposition } from '@/model/body/analysisForm';
import { hasFields } from '@/model/body/formFields';
import { BODY_METRIC_KEYS } from '@/model/records/body';

export const ANALYSIS_READING_FIELDS = ['measuredOn', ...BODY_METRIC_KEYS] as const;
type ReadingField = (typeof ANALYSIS_READING_FIELDS)[number];

/** What reading an analyser's sheet has given. */
export interface AnalysisReading extends ParsedBodyComposition {
  readonly hasText: boolean;
  readonly recognized: readonly ReadingField[];
  readonly missing: readonly ReadingField[];
}

interface Found extends Pick<ParsedBodyComposition, 'values'> {
  readonly measuredOn?: string | undefined;
  readonly device?: string | undefined;
  readonly segments?: ParsedBodyComposition['segments'];
}

export function analysisReading(hasText: boolean, { values, measuredOn, device, segments }: Found): AnalysisReading {
  const isFound = (field: ReadingField) => (field === 'measuredOn' ? measuredOn : values[field]) !== undefined;
  const recognized = ANALYSIS_READING_FIELDS.filter(isFound);
  return defined({
    hasText: hasText || recognized.length > 0,
    values,
    recognized,
    missing: ANALYSIS_READING_FIELDS.filter((field) => !isFound(field)),
    measuredOn,
    device,
    segments: hasFields(segments) ? segments : undefined,
  });
}

export const EMPTY_READING = analysisReading(false, { values: {} });

const ERROR_TEXT_LENGTH = 120;

/** Why a reading gave nothing. */
export function readFailureReason(reading: AnalysisReading | null, isPhoto: boolean, error?: Error | null): string {
  if (error) return `ошибка чтения — ${`${error.name}: ${error.message}`.slice(0, ERROR_TEXT_LENGTH)}`;
  if (reading?.hasText) return 'подписи показателей на листе не найдены';
  return isPhoto ? 'на фото не найден текст листа' : 'в PDF нет текста — сфотографируйте лист';
}
