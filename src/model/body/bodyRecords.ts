import { sameValue } from '@/core/fields';
import { compareText } from '@/core/text/compareText';
import type { AppState } from '@/model/records/appState';
import type { BodyCompositionAnalysis, BodyMeasurement, BodyRecord } from '@/model/records/body';
import type { Instant } from '@/model/records/values';
import { updateEach } from '@/model/slices/listEdits';
import { byId } from '@/model/slices/sliceIndex';

// What holds for analyses and tape measurements alike.

/** Oldest first; those of one day in the order in which they were entered. */
export function sortBodyRecords<T extends Pick<BodyRecord, 'measuredOn' | 'createdAt'>>(records: readonly T[]): T[] {
  return records.toSorted((a, b) => compareText(a.measuredOn, b.measuredOn) || compareText(a.createdAt, b.createdAt));
}

/** The newest, whether an analysis or a tape measurement names it; on one day the analysis's. */
export function latestWeight(
  analyses: readonly BodyCompositionAnalysis[],
  measurements: readonly BodyMeasurement[],
): number | null {
  const weighed = [...sortBodyRecords(measurements), ...sortBodyRecords(analyses)]
    .filter(({ weightKg = 0 }) => weightKg > 0)
    .sort((a, b) => compareText(a.measuredOn, b.measuredOn));
  return weighed.at(-1)?.weightKg ?? null;
}

/** The client's analyses, or his measurements, oldest first. */
export function clientBodyAnalyses<T extends BodyRecord>(records: readonly T[], clientId: string): T[] {
  return sortBodyRecords(records.filter((record) => record.clientId === clientId));
}

export function bodyRecordPermissions(
  role: 'coach' | 'client',
  record: Pick<BodyRecord, 'addedBy'>,
): { readonly edit: boolean; readonly remove: boolean } {
  return { edit: role === 'coach', remove: role === 'coach' || isAddedByClient(record) };
}

export function unseenClientBodyRecords<T extends BodyRecord>(records: readonly T[], clientId: string): T[] {
  return records.filter((record) => record.clientId === clientId && isUnseen(record));
}

export function markBodyRecordsSeen<T extends BodyRecord>(
  records: readonly T[],
  ids: readonly string[],
  moment: Instant,
): readonly T[] {
  return updateEach(records, (record) =>
    isUnseen(record) && ids.includes(record.id) ? { ...record, coachSeenAt: moment } : record,
  );
}

/** The server's list replaces what clients have added; the coach's own records are never touched. */
export function mergeClientBodyRecords<T extends BodyRecord>(
  current: readonly T[],
  server: readonly T[],
): readonly T[] {
  const known = byId(current.filter(isAddedByClient));
  const incoming = server.filter(isAddedByClient).map((record) => {
    const held = known.get(record.id);
    return held && sameValue(held, record) ? held : record;
  });
  const nothingNew = incoming.length === known.size && incoming.every((record) => record === known.get(record.id));
  return nothingNew ? current : [...current.filter((record) => !isAddedByClient(record)), ...incoming];
}

/** The test that a saved state must pass before the client's stored files may go. */
export function clientHasNoBodyRecords(
  clientId: string,
): (state: Pick<AppState, 'bodyCompositionAnalyses' | 'bodyMeasurements'>) => boolean {
  const isHis = (record: BodyRecord) => record.clientId === clientId;
  return (state) => !state.bodyCompositionAnalyses.some(isHis) && !state.bodyMeasurements.some(isHis);
}

export function isAddedByClient(record: Pick<BodyRecord, 'addedBy'>): boolean {
  return record.addedBy === 'client';
}

function isUnseen(record: BodyRecord): boolean {
  return isAddedByClient(record) && !record.coachSeenAt;
}
