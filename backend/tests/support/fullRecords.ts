/** Records that have every field, so that the compiler asks what becomes of a new one. */
import { createId } from '@/core/ids/createId';
import type { Client } from '@/model/records/client';
import { aClient, aState } from '@/model/testing/samples';
import { newRow as rowToInsert } from '@/persistence/changes/changedFields';
import type { CloudTable } from '@/persistence/save/cloudTable';

/** `undefined` stands for what has no column, or excludes another field. */
export type Full<T> = { readonly [Field in keyof Required<T>]: T[Field] | undefined };

export function aFullCard(payerClientId: string) {
  const own = { phone: '+7', gender: 'female', birthDate: '1990-02-03' } as const;
  return {
    ...aClient({ id: createId('c'), initials: 'АН', color: '#112233', goal: 'Сила', joinedAt: '2025-01-01' }),
    ...own,
    ownEntries: own,
    status: 'paused',
    sessionsLeft: 1.5,
    programId: createId('p'),
    payerClientId,
    guardianView: true,
    tags: ['утро'],
    healthNotes: 'колено',
    healthNotesClientChangedAt: '2026-03-01T09:00:00+00:00',
    clientJoinedAt: '2026-03-02T09:00:00+00:00',
    clientLeftAt: '2026-03-03T09:00:00+00:00',
    hasLeft: true,
    mergedIds: [createId('c')],
    selfWorkouts: true,
    clientEditSets: true,
    clientEditExercises: true,
    telegramReminder: true,
    telegramReminderTime: '19:00',
    telegramBlockNoticeOff: true,
    shopEnabled: true,
    shopHiddenVariantIds: [createId('sv')],
  } satisfies Full<Client>;
}

/** The row that a save makes of a new record. */
export function newRow<T extends object>(table: CloudTable<T>, record: T, coachId: string) {
  return rowToInsert(table.collection, { ...table.toRow(record, coachId, aState()), ...table.firstColumns?.(record) });
}
