/** The repositories of the cloud data store: each call goes straight to the table, past the save pipeline. */
import type { AuthSessionRef } from '@/core/auth/authSession';
import { toDbId } from '@/core/ids/dbIds';
import { deleteAllExcept } from '@/core/rest/deleteRows';
import { eqFilter, inFilter } from '@/core/rest/filters';
import type { RestSession } from '@/core/rest/restRequest';
import type { Row } from '@/core/rest/selectAll';
import { deleteById, insertRows, patchById, upsertRows } from '@/core/rest/writeRows';
import type { Client } from '@/model/records/client';
import type { Exercise } from '@/model/records/exercise';
import type { Note } from '@/model/records/note';
import type { Program } from '@/model/records/program';
import type { Session } from '@/model/records/session';
import { NONE } from '@/model/slices/sliceIndex';
import { fromClientRow, toClientRow } from '@/persistence/rows/clientRows';
import { asText } from '@/persistence/rows/columns';
import { fromExerciseRow, toExerciseRow } from '@/persistence/rows/exerciseRows';
import { fromNoteRow, toNoteRow } from '@/persistence/rows/noteRows';
import { fromProgramRows, programFamilyIds, toProgramFamilyRows, toProgramRows } from '@/persistence/rows/programRows';
import { fromSessionRow, toSessionRow } from '@/persistence/rows/sessionRows';
import type { Repository, RepositoryWithRemove } from '@/state/dataStore';
import { selectCoachRows, selectRowsBelow } from './tableReads';

/**
 * Builds the repositories for clients, exercises, sessions, notes and programs on one general
 * implementation, `tableRepository`, which a `Table` description adapts to its table. Each request
 * takes the current session from `auth`, and reads are limited to the coach's rows. Programs need
 * more, because their days and exercises live in two further tables: they are read level by level,
 * written parents first, and cleared of leftovers at the end.
 */
interface Table<T> {
  readonly name: string;
  /**
   * A column with its direction, such as `created_at.desc`. Without it the list is sorted by
   * `id.asc`.
   */
  readonly order?: string;
  /**
   * The row must carry its id in database form: `update` finds its target by it, and `replaceAll`
   * uses it to decide what stays.
   */
  toRow(record: T, coachId: string): { readonly id: string };
  fromRow(row: Row): T;
}

/** A card has no `remove`: deleting a client takes more than his row. */
export function createClientsRepository(auth: AuthSessionRef, coachId: string): Repository<Client> {
  // Taking `remove` out here keeps it off the object itself and not just out of the type.
  const { remove, ...clients } = tableRepository(
    { name: 'clients', toRow: toClientRow, fromRow: fromClientRow },
    auth,
    coachId,
  );
  return clients;
}

export function createExercisesRepository(auth: AuthSessionRef, coachId: string): Repository<Exercise> {
  const { remove, ...exercises } = tableRepository(
    { name: 'exercises', toRow: toExerciseRow, fromRow: fromExerciseRow },
    auth,
    coachId,
  );
  // The order matters: `update` has to follow the spread, or the general one, which patches an
  // existing row, would take its place.
  return {
    ...exercises,
    // A built-in exercise has no row until it is first edited.
    async update(exercise) {
      // The upsert creates the row at the first edit and overwrites it at later ones; a patch
      // would have no row to match the first time.
      await upsertRows('exercises', [toExerciseRow(exercise, coachId)], auth.current);
      return exercise;
    },
  };
}

export function createSessionsRepository(auth: AuthSessionRef, coachId: string): RepositoryWithRemove<Session> {
  return tableRepository({ name: 'sessions', toRow: toSessionRow, fromRow: fromSessionRow }, auth, coachId);
}

export function createNotesRepository(auth: AuthSessionRef, coachId: string): RepositoryWithRemove<Note> {
  // Screens show the notes as they are listed, and ids are random: by id every start would shuffle them.
  return tableRepository(
    { name: 'notes', order: 'created_at.desc', toRow: toNoteRow, fromRow: fromNoteRow },
    auth,
    coachId,
  );
}

export function createProgramsRepository(auth: AuthSessionRef, coachId: string): RepositoryWithRemove<Program> {
  // Handles the row in `programs` alone. Its own `list` and `getById` would give programs without
  // their children, so just its `remove`, `update` and `replaceAll` are used below.
  const heads = tableRepository<Program>(
    {
      name: 'programs',
      toRow: (program) => toProgramRows(program, coachId).programRow,
      fromRow: (row) => fromProgramRows(row, NONE, NONE),
    },
    auth,
    coachId,
  );

  // Each level needs the ids of the one above, so the three reads run one after another. Two
  // programs with three days each take one read of programs, one of days below 2 ids and one of
  // exercises below 6 ids, not a read per parent. Where a level is empty, `selectRowsBelow`
  // returns at once without a request.
  async function read(query: string): Promise<Program[]> {
    const programRows = await selectCoachRows('programs', coachId, query, auth.current);
    const children = (parents: readonly Row[], table: string, parentColumn: string) =>
      selectRowsBelow(
        parents.map(({ id }) => asText(id)),
        table,
        parentColumn,
        'order=position.asc',
        auth.current,
      );
    const dayRows = await children(programRows, 'program_days', 'program_id');
    const entryRows = await children(dayRows, 'program_day_exercises', 'day_id');
    // Each program is given the day and exercise rows of all the programs read; finding its own
    // among them is left to `fromProgramRows`.
    return programRows.map((row) => fromProgramRows(row, dayRows, entryRows));
  }

  // New rows first, deletions last: a connection that breaks in between must not leave a program without its days.
  async function replaceDays(programs: readonly Program[]): Promise<void> {
    const { dayRows, exerciseRows } = toProgramFamilyRows(programs, coachId);
    const { programIds, dayIds, exerciseEntryIds } = programFamilyIds(programs);
    // Days go before their exercises, because an exercise row names its day in `day_id`.
    await upsertRows('program_days', dayRows, auth.current);
    await upsertRows('program_day_exercises', exerciseRows, auth.current);
    await keepOnlyChildren('program_day_exercises', 'day_id', dayIds, exerciseEntryIds, auth.current);
    // Works on the programs just written. If one had days A and B and now has A and C, then A and
    // C were upserted above, and B goes here because its id is not in `dayIds`.
    await keepOnlyChildren('program_days', 'program_id', programIds, dayIds, auth.current);
  }

  return {
    list: () => read('order=id.asc'),
    // The coach filter applies here as well, so the id of another coach's program gives null, just
    // like an unknown id.
    getById: async (id) => (await read(eqFilter('id', toDbId(id))))[0] ?? null,
    remove: heads.remove,
    async add(program) {
      const { programRow, dayRows, exerciseRows } = toProgramRows(program, coachId);
      // Parents are inserted before the rows that point to them. A new program has no old days, so
      // nothing needs to be cleared afterwards.
      await insertRows('programs', [programRow], auth.current);
      await insertRows('program_days', dayRows, auth.current);
      await insertRows('program_day_exercises', exerciseRows, auth.current);
      return program;
    },
    async update(program) {
      await heads.update(program);
      await replaceDays([program]);
      return program;
    },
    async replaceAll(programs) {
      // The program rows must be there before days are written that name them. This step also
      // deletes the coach's programs that are not in the new list.
      await heads.replaceAll(programs);
      await replaceDays(programs);
    },
  };
}

function tableRepository<T>(
  { name, order = 'id.asc', toRow, fromRow }: Table<T>,
  auth: AuthSessionRef,
  coachId: string,
): RepositoryWithRemove<T> {
  // Passes the plain session, without a row source, so repository reads go to the table itself.
  const read = async (query: string) => (await selectCoachRows(name, coachId, query, auth.current)).map(fromRow);
  return {
    list: () => read(`order=${order}`),
    getById: async (id) => (await read(eqFilter('id', toDbId(id))))[0] ?? null,
    remove: (id) => deleteById(name, toDbId(id), auth.current),
    async add(record) {
      await insertRows(name, [toRow(record, coachId)], auth.current);
      return record;
    },
    async update(record) {
      const row = toRow(record, coachId);
      // The target is `row.id` and not the record's own id, because `toRow` gives the id in the
      // form the table uses.
      await patchById(name, row.id, row, auth.current);
      return record;
    },
    async replaceAll(records) {
      const rows = records.map((record) => toRow(record, coachId));
      const keptIds = rows.map((row) => row.id);
      await upsertRows(name, rows, auth.current);
      // Deleting comes last, so a break in between leaves old rows too many and not new ones
      // missing. With A and B stored and B and C given, B and C are upserted first and then A is
      // deleted. The coach filter keeps other coaches' rows out of the deletion.
      await deleteAllExcept(name, eqFilter('coach_id', coachId), keptIds, auth.current);
    },
  };
}

async function keepOnlyChildren(
  table: string,
  parentColumn: string,
  parentIds: readonly string[],
  keptIds: readonly string[],
  session: RestSession,
) {
  // Without parents there is nothing below them to clear, and the filter would have no ids to
  // name.
  if (parentIds.length === 0) return;
  // The parent filter bounds the deletion. Without it, children of programs that were not part of
  // this write would go as well, since their ids are not in `keptIds`.
  await deleteAllExcept(table, inFilter(parentColumn, parentIds), keptIds, session);
}
