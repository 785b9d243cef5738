/**
 * The copy of a large document in the browser's database: the pieces of its lists, for each list an index that names
 * them, and a table of contents that names the indexes. All but the table stand under a key made of their own text.
 */
import { sameValue } from '@/core/fields';
import { isRecord, isText, listOf } from '@/core/narrow';
import type { TextDatabase } from '@/core/storage/textDatabase';
import { createEmptyAppState } from '@/model/document/emptyState';
import { isAppStateShape } from '@/model/document/storedDocument';
import { withWholeRecords } from '@/model/document/wholeRecords';
import type { OfflineCopy } from '@/state/dataStore';
import { parseOrNull } from './outboxStorage';
import { packRecords, unpackRecords } from './packedRecords';
import { type CutList, cutIntoPieces, ORDERS, type Piece, pieceKey, splitDocument, untouchedHead } from './pieces';

/** Its calls must not overlap. */
interface PiecewiseCopy {
  /** Null when there is none, or when any piece is missing or broken. */
  read(): Promise<OfflineCopy | null>;
  /** The old copy stays whole until the new one is. */
  write(copy: OfflineCopy): Promise<void>;
  clear(): Promise<void>;
}

interface StoredList extends CutList {
  readonly index: Piece;
}

/** The copy as this tab has last written or read it. */
interface Version {
  readonly contents: string;
  readonly lists: ReadonlyMap<string, StoredList>;
}

const CONTENTS = 'contents';
/** The fields that are no lists are stored as a list of one record. */
const REST = 'rest';
const EMPTY: readonly unknown[] = [];
/** Characters that are made between two pauses: a few milliseconds of a slow phone. */
const STINT_LENGTH = 60_000;

export function createPiecewiseCopy(database: TextDatabase): PiecewiseCopy {
  let last: Version | null = null;

  async function write({ state, savedAt }: OfflineCopy): Promise<void> {
    const { lists: slices, rest } = splitDocument(state);
    const lastRest = last?.lists.get(REST)?.list;
    const restList = lastRest && sameValue(lastRest[0], rest) ? lastRest : [rest];
    const { lists, unwritten, dropped, staged } = await stage(new Map([...slices, [REST, restList]]));
    const indexes = Object.fromEntries(Array.from(lists, ([name, { index }]) => [name, index.key]));
    const version = { contents: JSON.stringify({ savedAt, indexes }), lists };
    if (staged || !(await writeOverOwn(version, unwritten, dropped))) await writeOverAny(version, unwritten);
    last = version;
  }

  /** The everyday case: the database holds what this tab wrote last, so only the lists that differ are looked at. */
  async function writeOverOwn(
    { contents, lists }: Version,
    unwritten: ReadonlyMap<string, string>,
    dropped: readonly string[],
  ): Promise<boolean> {
    if (!last) return false;
    // Two lists may have equal pieces, as two empty ones have equal indexes.
    const remove = dropped.filter((key) => ![...lists.values()].some((list) => hasKey(list, key)));
    return database.changeIf(CONTENTS, last.contents, { remove, put: new Map([...unwritten, [CONTENTS, contents]]) });
  }

  function writeOverAny({ contents, lists }: Version, unwritten: ReadonlyMap<string, string>): Promise<void> {
    return database.change((stored) => {
      const put = new Map([[CONTENTS, contents]]);
      const needed = new Set([CONTENTS]);
      for (const { key, records } of [...lists.values()].flatMap(({ index, pieces }) => [index, ...pieces])) {
        needed.add(key);
        // Another tab may have cleared away a piece that its own copy does not need.
        if (!stored.has(key)) put.set(key, unwritten.get(key) ?? packRecords(records));
      }
      return { put, remove: [...stored].filter((key) => !needed.has(key)) };
    });
  }

  /** Cuts the lists, and stores many new pieces in stints, between which the page lives. The last stint is left over. */
  async function stage(slices: ReadonlyMap<string, readonly unknown[]>) {
    const lists = new Map<string, StoredList>();
    const unwritten = new Map<string, string>();
    const dropped: string[] = [];
    let stored: ReadonlySet<string> | undefined;
    let length = 0;
    for (const [name, list] of slices) {
      const previous = last?.lists.get(name);
      if (previous?.list === list) {
        lists.set(name, previous);
        continue;
      }
      const cut = previous ?? { list: EMPTY, pieces: [] };
      const head = untouchedHead(list, cut).pieces;
      const pieces = cut.pieces.slice(0, head);
      const keys = previous?.index.records.slice(0, head) ?? [];
      const replaced = new Set(cut.pieces.slice(head));
      for (const { piece, text } of cutIntoPieces(name, list, cut)) {
        pieces.push(piece);
        keys.push(piece.key);
        replaced.delete(piece);
        if (text === undefined) continue;
        if (length >= STINT_LENGTH && unwritten.size > 1) {
          stored ??= await database.keys();
          await database.put(new Map([...unwritten].filter(([key]) => !stored?.has(key))));
          unwritten.clear();
          length = 0;
        }
        unwritten.set(piece.key, text);
        length += text.length;
      }
      if (previous) dropped.push(previous.index.key, ...Array.from(replaced, ({ key }) => key));
      const indexText = packRecords(keys);
      const index = { key: pieceKey(indexText), records: keys };
      unwritten.set(index.key, indexText);
      lists.set(name, { list, pieces, index });
    }
    return { lists, unwritten, dropped, staged: stored !== undefined };
  }

  async function read(): Promise<OfflineCopy | null> {
    let contentsText = '';
    const values = await database.readAll((text, key) => {
      if (key !== CONTENTS) return unpackRecords(parseOrNull(text));
      contentsText = text;
      return parseOrNull(text);
    });
    const broken: string[] = [];
    function parsed(key: string): unknown {
      const value = values.get(key) ?? null;
      if (value === null) broken.push(key);
      return value;
    }
    const toPiece = (key: unknown): Piece => ({ key: String(key), records: listOf(parsed(String(key))) });

    const contents = parsed(CONTENTS);
    if (!isRecord(contents) || !isText(contents['savedAt']) || !isRecord(contents['indexes'])) return null;
    const document: Record<string, unknown> = {};
    const lists = new Map<string, StoredList>();
    for (const [name, indexKey] of Object.entries(contents['indexes'])) {
      const index = toPiece(indexKey);
      const pieces = index.records.map(toPiece);
      const list = EMPTY.concat(...pieces.map(({ records }) => records));
      lists.set(name, { list, pieces, index });
      if (name === REST) Object.assign(document, list[0]);
      else document[name] = name === ORDERS ? Object.fromEntries(list.filter(isRecord).map(toOrder)) : list;
    }
    // Under its key a broken piece would pass for a sound one at every later write.
    if (broken.length > 0) await database.change(() => ({ remove: [CONTENTS, ...broken] }));
    if (broken.length > 0 || !isAppStateShape(document)) return null;
    last = { contents: contentsText, lists };
    return {
      state: { ...createEmptyAppState(), ...withWholeRecords(document).document },
      savedAt: contents['savedAt'],
    };
  }

  return {
    read,
    write,
    clear() {
      last = null;
      return database.change((stored) => ({ remove: stored }));
    },
  };
}

function hasKey({ index }: StoredList, key: string): boolean {
  return index.key === key || index.records.includes(key);
}

function toOrder(entry: Record<string, unknown>): [string, unknown] {
  return [String(entry['id']), entry['value']];
}
