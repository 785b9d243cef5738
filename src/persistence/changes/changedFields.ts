/**
 * Two devices may work on one record. Of an edit, only the fields that it has changed are laid over what the other has
 * written, on the server as on the device.
 */
import { sameValue } from '@/core/fields';
import { toDbId } from '@/core/ids/dbIds';
import { isRecord, isText, listOf } from '@/core/narrow';
import type { Row } from '@/core/rest/selectAll';
import { enteredByCoach } from '@/model/clients/enteredByCoach';
import type { Client } from '@/model/records/client';
import type { SessionStatus } from '@/model/records/session';
import { groupBy } from '@/model/slices/sliceIndex';
import { columnName } from '@/persistence/rows/columns';
import type { CollectionName } from './collections';
import type { ChangeTimes, DocumentChange } from './documentEdits';

/** Stands among the fields when the record is new, deleted or replaced as a whole. */
export const WHOLE = '';

/**
 * They mean something only together: where the coach has changed one, all of them travel, and where another device has
 * typed the first one later, none of them stands.
 */
interface Group {
  readonly of: readonly string[];
  /** Changed without the others, these take none of them along. */
  readonly led?: readonly string[] | undefined;
  /** Only where the edit has led to this. */
  readonly when?: (after: object) => boolean;
}

const HELD_OR_MISSED: readonly unknown[] = ['done', 'solo', 'no_show'] satisfies SessionStatus[];

const TOGETHER: Partial<Record<CollectionName, readonly Group[]>> = {
  // The column `sessions_held` says of which sessions the field `sessionsLeft` knows.
  clients: [{ of: ['sessionsLeft', 'sessionsHeld'] }],
  sessions: [
    // A mark that is taken back leaves the package that it has found, and that says nothing about the status.
    { of: ['status', 'contractId', 'noDeduction', 'absenceCharged'], led: ['contractId'] },
    // It was held, or missed, when it stood here, wherever another device has moved it. A move says nothing about that.
    {
      of: ['status', 'date', 'time'],
      led: ['date', 'time'],
      when: (after) => HELD_OR_MISSED.includes(Reflect.get(after, 'status')),
    },
    // The column `no_deduction` is a part of the field `contractId`.
    { of: ['contractId', 'noDeduction'] },
    { of: ['date', 'time'] },
  ],
  activeContracts: [
    { of: ['status', 'activatedAt', 'expiryDate', 'pausedAt', 'completedAt', 'cancelledAt', 'completionReason'] },
  ],
};

/** It changes because of other edits, and so brings back no record that another device has deleted. */
const FOLLOWING: Partial<Record<CollectionName, readonly string[]>> = {
  clients: ['sessionsLeft', 'sessionsHeld'],
  activeContracts: ['sessionsLeft'],
  payments: ['contractId'],
  // A day's or an exercise's place in its list follows from what stands before it.
  programs: ['position'],
  clientPolicyOverrides: ['overriddenAt'],
};

/**
 * Two devices may make the same record, which has one id then. What one of them has filled in since is not emptied by the
 * other: a reward that has been used is not there to be used again.
 */
const FILLED_LATER: Partial<Record<CollectionName, readonly string[]>> = {
  rewardGrants: ['contractId', 'appliedAt'],
};

export function changeTimes(
  { collection, before, record }: DocumentChange,
  timeOf: (field: string) => number,
): ChangeTimes {
  // The hours of a weekday are never merged.
  const fields =
    before && record && collection !== 'workingHours'
      ? changedNames(coachsPart(collection, before), coachsPart(collection, record), TOGETHER[collection]).flatMap(
          (name) => fieldsWithin(before, record, name),
        )
      : [WHOLE];
  return Object.fromEntries(fields.map((field) => [field, timeOf(field)]));
}

/** What a client enters about himself is no edit: laid over his card, it would hide what was entered elsewhere since. */
function coachsPart(collection: CollectionName, record: object): object {
  return collection === 'clients' ? { ...record, ...enteredByCoach(record as Client), ownEntries: undefined } : record;
}

/** Of those that nobody has `decided`, which a load has put right by itself, each travels alone. */
export function changedColumns(
  collection: CollectionName,
  before: object,
  after: object,
  decided?: ReadonlySet<string>,
): string[] {
  return changedNames(before, after, columnsTogether(collection), decided).filter((column) => column in after);
}

function columnsTogether(collection: CollectionName): readonly Group[] {
  return (TOGETHER[collection] ?? []).map(({ of, led, ...group }) => ({
    ...group,
    of: of.map(columnName),
    led: led?.map(columnName),
  }));
}

/** Columns that were typed at one time, and of which the first decides whether they stand. */
export type TypedColumns = readonly [time: number, ...columns: string[]];

/** When these columns of a row were typed, as far as `times` tells of the record that the row is made of. */
export function typedColumns(
  collection: CollectionName,
  row: object,
  columns: readonly string[],
  times: ChangeTimes,
): TypedColumns[] {
  const fields = Object.entries(times).map(([path, time]) => {
    const [field = '', partId] = path.split('/').reverse();
    return { column: columnName(field), partId, time };
  });
  const latest = Math.max(...Object.values(times));
  const timeOf = (name: string) =>
    fields.find(({ column, partId }) => column === name && (!partId || toDbId(partId) === Reflect.get(row, 'id')))
      ?.time ?? latest;
  const groups = columnsTogether(collection);
  function leaderOf(name: string): string {
    const leads = ({ of: [first = ''], when }: Group) =>
      columns.includes(first) && timeOf(first) >= timeOf(name) && when?.(row) !== false;
    return groups.find((group) => group.of.includes(name) && leads(group))?.of[0] ?? name;
  }
  return Array.from(groupBy(columns, leaderOf), ([leader, own]) => [timeOf(leader), ...new Set([leader, ...own])]);
}

/** Of a field or of its column. */
export function isFollowing(collection: CollectionName, name: string): boolean {
  return FOLLOWING[collection]?.some((field) => name === field || name === columnName(field)) === true;
}

/** The row that makes a record, or finds that another device has made it. */
export function newRow(collection: CollectionName, row: Row): Row {
  const later = FILLED_LATER[collection]?.map(columnName) ?? [];
  const isLeftOut = (name: string) => isSwitch(name) || (row[name] === null && later.includes(name));
  return Object.keys(row).some(isLeftOut)
    ? Object.fromEntries(Object.entries(row).filter(([name]) => !isLeftOut(name)))
    : row;
}

/** A record made here, laid over the same one as another device has left it. */
export function newRecordOver(collection: CollectionName, record: object, stored: object): object {
  const unfilled = FILLED_LATER[collection]?.filter((field) => Reflect.get(record, field) === null) ?? [];
  return withFieldsOf(record, stored, unfilled);
}

/** The record with these fields of another version of it. */
export function withFieldsOf<T extends object>(record: T, other: object, fields: readonly string[]): T {
  return fields.reduce<object>((result, field) => withField(result, other, field.split('/')), record) as T;
}

function withField(record: object, other: object, [name = '', id, ...rest]: readonly string[]): object {
  if (isSwitch(name)) {
    const [list = '', word] = name.split(':');
    const [words, isOn] = [wordsOf(record, list), wordsOf(other, list).includes(word)];
    if (isOn === words.includes(word)) return record;
    return { ...record, [list]: isOn ? [...words, word] : words.filter((one) => one !== word) };
  }
  if (id !== undefined) return { ...record, [name]: withPart(partsOf(record, name), partsOf(other, name), id, rest) };
  const { [name]: _, ...others } = { ...record } as Record<string, unknown>;
  return name in other ? { ...record, [name]: Reflect.get(other, name) } : others;
}

/** What another device has put into the list stays there. */
function withPart(parts: readonly Part[], edited: readonly Part[], id: string, path: readonly string[]): Part[] {
  if (id === '') {
    const sorted = edited.flatMap((part) => parts.find(isSame(part)) ?? []);
    return parts.map((part) => (edited.some(isSame(part)) ? (sorted.shift() ?? part) : part));
  }
  const at = edited.findIndex(isSame({ id }));
  const source = edited[at];
  if (!source) return parts.filter((part) => path.length > 0 || part.id !== id);
  if (parts.some(isSame(source))) {
    const edit = (part: Part) => (path.length > 0 ? withFieldsOf(part, source, [path.join('/')]) : source);
    return parts.map((part) => (part.id === id ? edit(part) : part));
  }
  // What was typed in a part that another device has deleted brings it back. What was taken out of it does not.
  const [list = '', within] = path;
  if (within !== undefined && !partsOf(source, list).some(isSame({ id: within }))) return [...parts];
  const next = edited.slice(at).find((part) => parts.some(isSame(part)));
  return parts.toSpliced(next ? parts.findIndex(isSame(next)) : parts.length, 0, source);
}

/**
 * A program's exercises have fields of their own, such as "days/d-1/exercises/pe-2/reps". "days/d-1/exercises/pe-2" is
 * one that was put in or taken out, and "days/d-1/exercises/" the order of the others. Edits that an older version has
 * kept may name the whole list. Of the rules of work, each clause is switched by itself: "enabledClauses:no_show".
 */
function fieldsWithin(before: object, after: object, name: string): string[] {
  if (name === 'enabledClauses' && name in before && name in after) {
    const [old, now] = [wordsOf(before, name), wordsOf(after, name)];
    const switched = [...old, ...now].filter((word) => old.includes(word) !== now.includes(word));
    return switched.map((word) => `${name}:${word}`);
  }
  const items = [...wordsOf(before, name), ...wordsOf(after, name)];
  if (items.length === 0 || !items.every(hasId)) return [name];
  const [old, now] = [partsOf(before, name), partsOf(after, name)];
  const gone = old.filter((part) => !now.some(isSame(part)));
  const kept = old.filter((part) => !gone.includes(part));
  const isSorted = now.filter((part) => kept.some(isSame(part))).some((part, at) => part.id !== kept[at]?.id);
  const changed = now.flatMap((part) => {
    const earlier = kept.find(isSame(part));
    if (!earlier) return [part.id];
    const fields = changedNames(earlier, part).flatMap((field) => fieldsWithin(earlier, part, field));
    return fields.map((field) => `${part.id}/${field}`);
  });
  return [...(isSorted ? [''] : []), ...gone.map(({ id }) => id), ...changed].map((path) => `${name}/${path}`);
}

function wordsOf(record: object, name: string): readonly unknown[] {
  return listOf(Reflect.get(record, name));
}

function isSwitch(name: string): boolean {
  return name.includes(':');
}

interface Part {
  readonly id: string;
}

function isSame({ id }: Part): (part: Part) => boolean {
  return (part) => part.id === id;
}

function partsOf(record: object, name: string): Part[] {
  return listOf(Reflect.get(record, name)).filter(hasId);
}

function hasId(value: unknown): value is Part {
  return isRecord(value) && isText(value['id']);
}

function changedNames(
  before: object,
  after: object,
  together: readonly Group[] = [],
  decided?: ReadonlySet<string>,
): string[] {
  const names = Object.keys({ ...before, ...after });
  const changed = names.filter((name) => !sameValue(Reflect.get(before, name), Reflect.get(after, name)));
  const leading = new Set(decided ? changed.filter((name) => decided.has(name)) : changed);
  const companions = together.flatMap(({ of, led, when }) =>
    of.some((name) => leading.has(name) && !led?.includes(name)) && when?.(after) !== false ? of : [],
  );
  return [...new Set([...changed, ...companions])];
}
