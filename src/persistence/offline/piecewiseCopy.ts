/** The copy of a large document: pieces in the browser's database, and a table of contents that names them. */
import { isRecord, isText, listOf } from '@/core/narrow';
import type { TextDatabase } from '@/core/storage/textDatabase';
import { createEmptyAppState } from '@/model/document/emptyState';
import { isAppStateShape } from '@/model/document/storedDocument';
import type { OfflineCopy } from '@/state/dataStore';
import { cutIntoPieces, ORDERS, type Piece, pieceKey, splitDocument } from './pieces';

/** Its calls must not overlap. */
export interface PiecewiseCopy {
  /** Null when there is none, or when any piece is missing or broken. */
  read(): Promise<OfflineCopy | null>;
  /** The old copy stays whole until the new one is. */
  write(copy: OfflineCopy): Promise<void>;
  clear(): Promise<void>;
}

interface CutList {
  readonly list: readonly unknown[];
  readonly pieces: readonly Piece[];
}

const CONTENTS = 'contents';
const EMPTY: readonly unknown[] = [];
/** Characters that are made between two pauses: a few milliseconds of a slow phone. */
const STINT_LENGTH = 150_000;

export function createPiecewiseCopy(database: TextDatabase): PiecewiseCopy {
  let written = new Map<string, CutList>();

  async function write({ state, savedAt }: OfflineCopy): Promise<void> {
    const { lists, rest } = splitDocument(state);
    const { cut, unwritten } = await stage(lists);
    const restText = JSON.stringify(rest);
    const restKey = pieceKey(restText);
    const slices = Object.fromEntries(Array.from(cut, ([name, { pieces }]) => [name, pieces.map(({ key }) => key)]));

    await database.change((stored) => {
      const put = new Map([[CONTENTS, JSON.stringify({ savedAt, rest: restKey, slices })]]);
      const needed = new Set([CONTENTS, restKey]);
      if (!stored.has(restKey)) put.set(restKey, restText);
      for (const { pieces } of cut.values()) {
        for (const { key, records } of pieces) {
          needed.add(key);
          // Another tab may have cleared away a piece that its own copy does not need.
          if (!stored.has(key)) put.set(key, unwritten.get(key) ?? JSON.stringify(records));
        }
      }
      return { put, remove: [...stored].filter((key) => !needed.has(key)) };
    });
    written = cut;
  }

  /** Cuts the lists, and stores new pieces in stints, between which the page lives. The last stint is left over. */
  async function stage(lists: ReadonlyMap<string, readonly unknown[]>) {
    const cut = new Map<string, CutList>();
    const unwritten = new Map<string, string>();
    let stored: ReadonlySet<string> | undefined;
    let length = 0;
    for (const [name, list] of lists) {
      const last = written.get(name);
      if (last?.list === list) {
        cut.set(name, last);
        continue;
      }
      const pieces: Piece[] = [];
      for (const { piece, text } of cutIntoPieces(name, list, last?.pieces ?? [])) {
        pieces.push(piece);
        if (text === undefined) continue;
        unwritten.set(piece.key, text);
        length += text.length;
        if (length < STINT_LENGTH) continue;
        stored ??= await database.keys();
        await database.put(new Map([...unwritten].filter(([key]) => !stored?.has(key))));
        unwritten.clear();
        length = 0;
      }
      cut.set(name, { list, pieces });
    }
    return { cut, unwritten };
  }

  async function read(): Promise<OfflineCopy | null> {
    const texts = await database.readAll();
    const broken: string[] = [];
    function parse(key: unknown): unknown {
      try {
        return JSON.parse(texts.get(String(key)) ?? '');
      } catch {
        broken.push(String(key));
        return null;
      }
    }

    const contents = parse(CONTENTS);
    if (!isRecord(contents) || !isText(contents['savedAt']) || !isRecord(contents['slices'])) return null;
    const document: Record<string, unknown> = Object.assign({}, parse(contents['rest']));
    const cut = new Map<string, CutList>();
    for (const [name, keys] of Object.entries(contents['slices'])) {
      const pieces = listOf(keys).map((key) => ({ key: String(key), records: listOf(parse(key)) }));
      const list = EMPTY.concat(...pieces.map(({ records }) => records));
      cut.set(name, { list, pieces });
      document[name] = name === ORDERS ? Object.fromEntries(list.filter(isRecord).map(toOrder)) : list;
    }
    // Under its key a broken piece would pass for a sound one at every later write.
    if (broken.length > 0) await database.change(() => ({ remove: [CONTENTS, ...broken] }));
    if (broken.length > 0 || !isAppStateShape(document)) return null;
    written = cut;
    return { state: { ...createEmptyAppState(), ...document }, savedAt: contents['savedAt'] };
  }

  return {
    read,
    write,
    clear() {
      written = new Map();
      return database.change((stored) => ({ remove: stored }));
    },
  };
}

function toOrder(entry: Record<string, unknown>): [string, unknown] {
  return [String(entry['id']), entry['value']];
}
