/**
 * What the coach's other devices and tabs have done with the document: replaced it as a whole, by a reset or by a save
 * so long that it can be seen half done, such as that of a restored backup, or changed something in it.
 */
import type { AuthSessionRef } from '@/core/auth/authSession';
import { isFiniteNumber, isRecord } from '@/core/narrow';
import { callRpc, requestJson } from '@/core/rest/restRequest';
import type { KeyValueStorage } from '@/core/storage/keyValueStorage';
import { readText, removeStorageKey, storeText } from '@/core/storage/storedValues';

/** The long save of this device that has not come to its end: the highest number that it can have. */
const OWN_LONG_SAVE_KEY = 'kestrova:long-save:v1';
const WAIT_FOR_SAVE_MS = 2000;
/** A save that breaks off and begins again and again must not keep the coach out. */
const LONGEST_WAIT_MS = 180_000;

interface DocumentMark {
  /** How often everything has been erased. */
  readonly resets: number;
  /** Rises as a long save begins and as it ends. */
  readonly longSaves: number;
  readonly isSaving: boolean;
  /** How often the coach's other pages have changed something. */
  readonly othersSaves: number;
}

/** Something was to be saved that stands on a document which is no more. Only a load can help. */
class ReplacedDocumentError extends Error {
  readonly kind = 'replaced-document';
  override readonly message = 'Данные заменены на другом устройстве';
}

export type DocumentWatch = ReturnType<typeof createDocumentWatch>;

export function createDocumentWatch(auth: AuthSessionRef, storage: KeyValueStorage) {
  /** Of the document that this page works on. */
  let known: DocumentMark | null = null;
  let heard: DocumentMark | null = null;
  /** 1 when the last mark of this page has got no answer: the server may have counted it or not. */
  let unanswered = 0;
  let checking: Promise<void> | null = null;

  const ask = async () => {
    const options = { method: 'POST', body: '{}', repeatable: true } as const;
    return toMark(await requestJson('rpc/document_mark', auth.current, options));
  };
  const isOthersSave = ({ isSaving, longSaves }: DocumentMark) =>
    isSaving && longSaves > Number(readText(storage, OWN_LONG_SAVE_KEY) ?? 0);
  const withOwnMark = (mark: DocumentMark) => ({ ...mark, longSaves: mark.longSaves + unanswered });
  const isReplaced = () =>
    known !== null && heard !== null && (heard.resets > known.resets || heard.longSaves > withOwnMark(known).longSaves);

  /** What a poll has brought along. */
  function hear(mark: unknown): void {
    if (isRecord(mark)) heard = toMark(mark);
  }

  async function markLongSave(isRunning: boolean): Promise<void> {
    // Asked before the next mark, so that no more than one is ever in doubt.
    if (unanswered > 0) countOwn(await ask());
    unanswered = 1;
    // Noted beforehand: without the answer this device would wait for the end of its own save.
    if (isRunning && known) storeText(storage, OWN_LONG_SAVE_KEY, String(withOwnMark(known).longSaves));
    const mark = toMark(await callRpc('mark_long_save', { p_running: isRunning }, auth.current));
    if (isRunning) storeText(storage, OWN_LONG_SAVE_KEY, String(mark.longSaves));
    else removeStorageKey(storage, OWN_LONG_SAVE_KEY);
    countOwn(mark);
  }

  /** Counted on, not taken over: another device may have saved in between. */
  function countOwn({ longSaves }: DocumentMark): void {
    if (known) known = { ...known, longSaves: Math.min(longSaves, withOwnMark(known).longSaves) };
    unanswered = 0;
  }

  return {
    /** Waits for a long save that is under way elsewhere. Whether one has begun since, `check` tells. */
    async readWhole<T>(read: () => Promise<T>, signal: AbortSignal, onWaiting: () => void) {
      const patienceEnds = Date.now() + LONGEST_WAIT_MS;
      for (;;) {
        let [mark, document] = await Promise.all([ask(), read()]);
        if (!isOthersSave(mark) || Date.now() >= patienceEnds) return { document, mark };
        while (isOthersSave(mark) && Date.now() < patienceEnds) {
          await new Promise((resolve) => setTimeout(resolve, WAIT_FOR_SAVE_MS));
          signal.throwIfAborted();
          onWaiting();
          mark = await ask();
        }
      }
    },
    /** The page works on the document of this mark now. `beforeReading` came ahead of the first row. */
    follow(mark: unknown, beforeReading = mark): void {
      known = { ...toMark(mark), othersSaves: toMark(beforeReading).othersSaves };
      unanswered = 0;
    },
    /** Another device may have begun to replace the document while it was read. No start waits for the answer. */
    check(): void {
      checking = ask().then(hear, () => {});
    },
    resets: () => known?.resets ?? 0,
    hear,
    isReplaced,
    isOutdated: () => known !== null && heard !== null && heard.othersSaves > known.othersSaves,
    /** Fails when nothing of the document may be written any more. */
    async ensureCurrent(): Promise<void> {
      await checking;
      if (isReplaced()) throw new ReplacedDocumentError();
    },
    /** Fails when the document is from before a reset, so that nothing of it is written again. */
    async ensureNotErased(): Promise<void> {
      if (known && (await ask()).resets > known.resets) throw new ReplacedDocumentError();
    },
    hasOpenLongSave: () => readText(storage, OWN_LONG_SAVE_KEY) !== null,
    markLongSave,
  };
}

function toMark(value: unknown): DocumentMark {
  const fields = isRecord(value) ? value : {};
  const count = (name: string) => (isFiniteNumber(fields[name]) ? fields[name] : 0);
  return {
    resets: count('resets'),
    longSaves: count('longSaves'),
    isSaving: fields['isSaving'] === true,
    othersSaves: count('othersSaves'),
  };
}
