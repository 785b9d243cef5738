/*
 * Runs the device store and the backup file against in-memory storage and stubbed browser objects.
 * The backup tests turn the shared state into text with `backupText` or by hand, and
 * `parseBackupFile` reads it back, in some tests under two account ids. The store tests save, load
 * and edit through the same storage object, so what one store writes decides what the next one
 * finds. Mocks and stubbed globals are undone after each test.
 */
import { afterEach, describe, expect, test, vi } from 'vitest';
import { randomUuid } from '@/core/ids/createId';
import { createMemoryStorage } from '@/core/storage/keyValueStorage';
import { normalizeAppState } from '@/model/document/normalizeAppState';
import { BUILTIN_EXERCISES } from '@/model/exercises/builtinExercises';
import { computeClientFinance } from '@/model/money/balance/clientFinance';
import {
  aBookingRequest,
  aClient,
  anExercise,
  aPayment,
  aProgramPurchase,
  aSession,
  aState,
} from '@/model/testing/samples';
import { backupText, exportBackup, parseBackupFile, readBackupText } from './backupFile';
import { createLocalDataStore } from './localDataStore';
import { hasLocalData, LOCAL_DATA_BROKEN_KEY, LOCAL_DATA_KEY } from './localDocumentStore';

/**
 * The position picks the override: entry 0 stays as it is, entry 1 gets a new name and
 * `customized`, entry 2 becomes `hidden`.
 */
const [plain, edited, hidden] = BUILTIN_EXERCISES.slice(0, 3).map((entry, at) => ({
  ...entry,
  ...[{}, { name: 'По-своему', customized: true as const }, { hidden: true as const }][at],
}));
/**
 * Destructured array entries may be undefined for the type checker; returning `[]` for those drops
 * them and narrows the type.
 */
const exercises = [plain, edited, hidden, anExercise()].flatMap((exercise) => exercise ?? []);
const state = aState({ clients: [aClient()], sessions: [aSession()], exercises });

afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

describe('the local data store', () => {
  test('the document from before the accounts belongs to the first user who saves', async () => {
    const storage = createMemoryStorage();
    await createLocalDataStore(storage).save(state);
    expect(hasLocalData(storage)).toBe(true);

    const anna = createLocalDataStore(storage, 'anna');
    const loaded = await anna.load();
    // The one extra is the coach's own exercise. The edited and the hidden one take the place of
    // their built-in entries, so they do not add to the count.
    expect(loaded.exercises).toHaveLength(BUILTIN_EXERCISES.length + 1);
    expect(loaded.exercises).toEqual(expect.arrayContaining(exercises));
    // Adding a client saves the document, and that save names anna as the owner of the older one.
    // Until then boris would have been given it too; from here on he starts empty.
    await anna.clients.add(aClient({ id: 'c2' }));
    expect((await anna.load()).clients.map(({ id }) => id)).toEqual(['c2', 'c1']);
    expect((await createLocalDataStore(storage, 'boris').load()).clients).toEqual([]);
  });

  // The first text does not parse, the second parses but lacks the other lists, and the third has
  // one bad entry beside a good client. So the first two open empty and the third keeps its one
  // client.
  test.each([
    ['{"clients": [', 0],
    ['{"clients": []}', 0],
    [JSON.stringify({ ...state, clients: [null, aClient()] }), 1],
  ])('a broken document opens, and its first broken text is kept: %#', async (text, clients) => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    const storage = createMemoryStorage({ [LOCAL_DATA_KEY]: text });
    expect((await createLocalDataStore(storage).load()).clients).toHaveLength(clients);
    // A second broken text must not replace the copy of the first, which is what the last
    // expectation checks.
    storage.setItem(LOCAL_DATA_KEY, 'broken again');
    await createLocalDataStore(storage).load();
    expect(storage.getItem(LOCAL_DATA_BROKEN_KEY)).toBe(text);
  });
});

describe('the backup file', () => {
  const wrapped = (schemaVersion: unknown) => JSON.stringify({ schemaVersion, data: state });

  // The versions around the current 1 open with a warning, and so does a version given as text.
  // The plain and the hidden built-in exercise come back from none of these texts; without the
  // wrapper the edited one is missing as well.
  test.each([
    [backupText(state), null, [edited, anExercise()]],
    [wrapped(2), /более новой версией Kestrova \(версия 2, текущая — 1\)/, [edited, anExercise()]],
    [wrapped(0), /более старой версией Kestrova \(версия 0\)/, [edited, anExercise()]],
    [wrapped('1'), /не указана версия/, [edited, anExercise()]],
    [JSON.stringify(state), /в старом формате/, [anExercise()]],
  ])('opens: %#', (text, warning, kept) => {
    // Only the text made by `backupText` carries the time of the export, so `copiedAt` is null for
    // the handmade ones.
    expect(parseBackupFile(text)).toEqual({
      state: { ...state, exercises: kept },
      copiedAt: text.includes('exportedAt') ? expect.any(String) : null,
      warning: warning && expect.stringMatching(warning),
      losses: expect.not.stringContaining('тренировки'),
    });
  });

  test('opens without its damaged records, and says how many they are and how many values were repaired', () => {
    const whole = aSession({ id: 'whole', durationHours: 2 });
    // One session has its hours as text, which is repaired to the number 2. The one without a date
    // and the null cannot be restored, hence two lost records and one repaired value.
    const sessions = [{ ...whole, durationHours: '2' }, { ...aSession(), date: undefined }, null];
    const backup = parseBackupFile(JSON.stringify({ schemaVersion: 1, data: { ...state, sessions } }));
    expect(backup.state.sessions).toEqual([whole]);
    expect(backup.warning).toMatch('2 записи не получится вернуть');
    expect(backup.warning).toMatch('1 значение исправлено');
  });

  // A Blob writes strings as UTF-8, so the UTF-16 rows have to give their content as raw bytes and
  // leave the text empty.
  test.each([
    ['as it was saved', 'Анна', []],
    ['as UTF-8 with a mark', '\uFEFFАнна', []],
    ['as UTF-16', '', [0xff, 0xfe, 0x10, 0x04, 0x3d, 0x04, 0x3d, 0x04, 0x30, 0x04]],
    ['as UTF-16, the other way round', '', [0xfe, 0xff, 0x04, 0x10, 0x04, 0x3d, 0x04, 0x3d, 0x04, 0x30]],
  ])('is read %s', async (_, text, bytes) => {
    expect(await readBackupText(new Blob([text, new Uint8Array(bytes)]))).toBe('Анна');
  });

  // These bytes are not valid UTF-8. Decoding them leniently would put replacement characters into
  // the names without any error.
  test('is refused in an encoding that would spoil its names', async () => {
    const windows1251 = new Blob([new Uint8Array([0xc0, 0xed, 0xed, 0xe0])]);
    await expect(readBackupText(windows1251)).rejects.toThrow('Файл повреждён: это не корректный JSON.');
  });

  // The request names a client who is not in the state. It is dropped without a warning, since
  // nothing in the file is damaged.
  test('is whole when a client has just been deleted who had sent a request', () => {
    const backup = parseBackupFile(backupText({ ...state, bookingRequests: [aBookingRequest({ clientId: 'gone' })] }));
    expect(backup).toMatchObject({ state: { bookingRequests: [] }, warning: null });
  });

  test('gives its records new ids in another account, and the same ones everywhere', () => {
    const [mine, theirs, card] = [randomUuid(), randomUuid(), `c-${randomUuid()}`];
    const [client, session] = [aClient({ id: card }), aSession({ clientId: card, comment: `${mine}/photo.jpg` })];
    const text = backupText(aState({ clients: [client], sessions: [session] }), mine);
    // Read in the account that wrote it, the file keeps its ids.
    expect(parseBackupFile(text, mine).state.clients).toEqual([client]);

    const { clients, sessions } = parseBackupFile(text, theirs).state;
    expect(clients).toEqual([{ ...client, id: expect.not.stringMatching(card) }]);
    // The session must point to the new id of its client, and the account at the start of the
    // photo's path changes too. Parsing a second time has to give equal ids, so they can't be
    // drawn at random.
    expect(sessions).toEqual([{ ...session, clientId: clients[0]?.id, comment: `${theirs}/photo.jpg` }]);
    expect(parseBackupFile(text, theirs).state.clients, 'a second time').toEqual(clients);
  });

  test('what was paid for a program is no advance in another account', () => {
    const [mine, theirs] = [randomUuid(), randomUuid()];
    // Purchase and payment are both 3900 and the payment names no contract. If the two no longer
    // matched after the move, the 3900 would show up as an advance; here both advance and debt
    // must be 0.
    const programPurchases = [aProgramPurchase({ id: `prp-${randomUuid()}`, clientId: 'c1', price: 3900 })];
    const payments = [aPayment({ clientId: 'c1', contractId: null, amount: 3900 })];
    const text = backupText(aState({ clients: [aClient({ id: 'c1' })], payments, programPurchases }), mine);
    const moved = normalizeAppState(parseBackupFile(text, theirs).state);
    expect(computeClientFinance('c1', [], moved.payments, [], moved.programPurchases)).toMatchObject({
      prepaidAmount: 0,
      debtAmount: 0,
    });
  });

  // The last row has the right shape but an unreadable workout, and that refuses the whole file,
  // whereas a damaged session is merely left out.
  test.each([
    ['{', 'это не корректный JSON'],
    ['[]', 'не похож на резервную копию'],
    ['{"data": {"clients": []}}', 'не похож на резервную копию'],
    [JSON.stringify({ data: { ...state, coachWorkouts: [{}] } }), 'часть данных не читается'],
  ])('is refused: %#', (text, message) => {
    expect(() => parseBackupFile(text)).toThrow(message);
  });

  // Closing the share sheet counts as a decision: nothing is downloaded and the result is false.
  // When sharing is not allowed, the export falls back to one download and reports true.
  test.each([
    ['AbortError', false, 0],
    ['NotAllowedError', true, 1],
  ])('a share sheet that ends with %s', async (name, delivered, downloads) => {
    const link = { click: vi.fn() };
    vi.stubGlobal('navigator', { canShare: () => true, share: () => Promise.reject(new DOMException('', name)) });
    // Each created element is the same `link`, so its clicks count the downloads.
    vi.stubGlobal('document', { createElement: () => link, head: { append() {} }, body: { append() {} } });
    expect(await exportBackup(state)).toBe(delivered);
    expect(link.click).toHaveBeenCalledTimes(downloads);
  });
});
