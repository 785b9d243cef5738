/**
 * The server's rows as this device last read them, so that a load or a poll fetches only what has changed since.
 * It holds answers and nothing else, never an edit: the offline copy is a thing apart.
 */

import { isRecord } from '@/core/narrow';
import { eqFilter, joinQuery } from '@/core/rest/filters';
import type { RestSession } from '@/core/rest/restRequest';
import { type Row, selectAll } from '@/core/rest/selectAll';
import type { TextDatabase } from '@/core/storage/textDatabase';
import { createTaskPool } from '@/core/taskQueue';
import { groupBy } from '@/model/slices/sliceIndex';
import type { RowSource } from '@/persistence/coach/tableReads';
import { parseOrNull } from '@/persistence/offline/outboxStorage';
import { packRecords, unpackRecords } from '@/persistence/offline/packedRecords';
import { askDigests, type Digests, rowCount, type Stretch, type TableDigest, versionOf } from './digests';
import { isDescending, type PlanStep, readPlan } from './readPlan';

/** One answer is being made while another travels and a third is read. */
const READS_AT_A_TIME = 6;
const ROWS_WITHOUT_PAUSE = 2000;
/** Their rows also stay in memory, for the next poll. */
const POLLED_TABLES = new Set([
  'clients',
  'booking_requests',
  'join_requests',
  'payment_claims',
  'package_purchases',
  'program_purchases',
  'friend_requests',
  'workout_messages',
  'body_composition_analyses',
  'body_measurements',
]);

type Auth = { readonly current: RestSession };

interface RowCache {
  /** Serves one load, until its signal aborts. `hearMark` is told the mark that the document has before it is read. */
  forLoad(auth: Auth, signal: AbortSignal, hearMark: (mark: unknown) => void): RowSource;
  /** Here `hearMark` is told the mark with every poll. */
  forPolls(auth: Auth, hearMark: (mark: unknown) => void): RowSource;
  clear(): void;
}

export function createRowCache(database: TextDatabase, coachId: string): RowCache {
  const polled = new Map<string, { readonly version: string; readonly rows: readonly Row[] }>();
  const select = (table: string, auth: Auth, ...query: string[]) =>
    selectAll(table, joinQuery(eqFilter('coach_id', coachId), ...query), auth.current);

  /** A row that came after the digest may go again, and the digest would then vouch for rows that include it. */
  function keepForPolls(table: string, query: string, { columns, stretches }: TableDigest, rows: readonly Row[]) {
    if (rows.length === rowCount(stretches)) polled.set(table, { version: versionOf(query, columns, stretches), rows });
    else polled.delete(table);
  }

  function forPolls(auth: Auth, hearMark: (mark: unknown) => void): RowSource {
    let next: { readonly tables: string[]; readonly digests: Promise<Digests> } | null = null;
    /** The lists of one poll share a request. One that is asked for later must not: it may follow a write. */
    function digestOf(table: string): Promise<TableDigest | undefined> {
      if (!next) {
        const tables: string[] = [];
        const digests = Promise.resolve().then(() => {
          next = null;
          return askDigests(auth.current, tables, hearMark);
        });
        next = { tables, digests };
      }
      next.tables.push(table);
      return next.digests.then((digests) => digests.get(table));
    }

    return async (table, query, convert) => {
      const digest = POLLED_TABLES.has(table) && (await digestOf(table));
      if (!digest) return null;
      const known = polled.get(table);
      if (known?.version === versionOf(query, digest.columns, digest.stretches)) return known.rows.map(convert);
      const rows = await select(table, auth, query);
      keepForPolls(table, query, digest, rows);
      return rows.map(convert);
    };
  }

  function forLoad(auth: Auth, signal: AbortSignal, hearMark: (mark: unknown) => void): RowSource {
    const stored = database.readAll((text) => text).catch(() => new Map<string, string>());
    const inTurn = createTaskPool(READS_AT_A_TIME);
    let digests: Promise<Digests> | null = null;

    async function read<T>(
      table: string,
      query: string,
      digest: TableDigest,
      convert: (row: Row) => T,
      selectWhole?: () => Promise<Row[]>,
    ) {
      const texts = await stored;
      const keyOf = ({ prefix }: Stretch) => `${table} ${prefix}`;
      const headOf = (stretch: Stretch) => `${versionOf(query, digest.columns, [stretch])}\n`;
      const plan = readPlan(
        query,
        digest,
        (stretch) => texts.get(keyOf(stretch))?.startsWith(headOf(stretch)) === true,
      );
      if (!plan) return null;

      function unpack(stretch: Stretch): Row[] | null {
        const rows = unpackRecords(parseOrNull(texts.get(keyOf(stretch))?.slice(headOf(stretch).length) ?? ''));
        return rows?.length === stretch.count && rows.every(isRecord) ? rows : null;
      }

      async function fromServer({ stretches, filter }: PlanStep): Promise<Row[]> {
        signal.throwIfAborted();
        const rows = await (selectWhole?.() ?? select(table, auth, query, filter));
        // Somebody is writing. What is read from now on must be as new as these rows: a charge needs its session.
        if (rows.length !== rowCount(stretches)) digests = null;
        const length = stretches[0]?.prefix.length ?? 0;
        const byPrefix = groupBy(rows, (row) => String(row[digest.by ?? '']).slice(0, length));
        const put = stretches.flatMap((stretch) => {
          const own = byPrefix.get(stretch.prefix);
          return own?.length === stretch.count ? [[keyOf(stretch), headOf(stretch) + packRecords(own)] as const] : [];
        });
        if (!signal.aborted) database.put(new Map(put)).catch(ignore);
        return rows;
      }

      async function fromDevice(step: PlanStep): Promise<Row[]> {
        // Years of sets are unpacked in pieces, between which the page answers taps.
        if (rowCount(step.stretches) > ROWS_WITHOUT_PAUSE) await pause();
        auth.current.onProgress?.(0);
        const unpacked = (isDescending(query) ? step.stretches.toReversed() : step.stretches).map(unpack);
        return unpacked.every((rows) => rows !== null) ? unpacked.flat() : fromServer(step);
      }

      const live = new Set(digest.stretches.map(keyOf));
      const remove = [...texts.keys()].filter((key) => key.startsWith(`${table} `) && !live.has(key));
      if (remove.length > 0) database.change(() => ({ remove })).catch(ignore);

      const pieces = await Promise.all(
        plan.map(async (step) => {
          const rows = await (step.isKept ? fromDevice(step) : inTurn(() => fromServer(step)));
          return { records: rows.map(convert), rows: POLLED_TABLES.has(table) ? rows : [] };
        }),
      );
      if (POLLED_TABLES.has(table))
        keepForPolls(
          table,
          query,
          digest,
          pieces.flatMap(({ rows }) => rows),
        );
      return pieces.flatMap(({ records }) => records);
    }

    return async (table, query, convert, selectWhole) => {
      digests ??= askDigests(auth.current, undefined, hearMark);
      const digest = (await digests).get(table);
      return digest ? read(table, query, digest, convert, selectWhole) : null;
    };
  }

  return {
    forLoad,
    forPolls,
    clear() {
      polled.clear();
      database.change((keys) => ({ remove: keys })).catch(ignore);
    },
  };
}

const pause = () => new Promise((resolve) => setTimeout(resolve));

/** A cache that can't be written costs the next load some bytes, and nothing else. */
function ignore(): void {}
