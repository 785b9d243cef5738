/*
 * Runs a store on a fake clock and reads what clients are told, and which freed hours are offered,
 * after the coach's changes. A test changes the document through actions, lets saves and loads
 * succeed or fail, and moves time with pass. Two waits recur: 900 ms until an edit is saved, and a
 * minute without changes until it is told. Long waits at the end catch a second telling.
 */
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import type { AppState } from '@/model/records/appState';
import type { Session } from '@/model/records/session';
import { aBookingRequest, aCancelRequest, aClient, aMessage, aSession, aState } from '@/model/testing/samples';
import type { DataStore } from '@/state/dataStore';
import { after, group, noConnection, pass, refusal, settledStore, withFakeClock } from '@/state/testing/runningStore';
import { tellClients } from './tellClients';

vi.mock('./tellClients', { spy: true });

withFakeClock();

async function notifyingStore(state: Partial<AppState> = {}, groups: Partial<DataStore> = {}) {
  const lines: string[] = [];
  // Rejects, so the tests also show that a failed offer neither holds back the clients' lines nor
  // is tried again.
  const notifyFreedSlots = vi.fn(() => Promise.reject(noConnection()));
  const running = await settledStore(aState({ clients: [aClient()], sessions: [aSession()], ...state }), {
    notifyClients: async (digests) => void lines.push(...digests.flatMap((digest) => digest.lines)),
    notifyFreedSlots,
    ...groups,
  });
  return { ...running, lines, notifyFreedSlots };
}

it('tells of a change once, a minute after the last one, and only when it is saved', async () => {
  const { actions, save, lines, notifyFreedSlots } = await notifyingStore();
  save.mockRejectedValue(noConnection());
  actions.deleteSession('se1');
  // The minute runs out while saves still fail, so the change stays untold. The next 59,999 ms
  // bring nothing either, although saves succeed again.
  await pass(60_000);
  save.mockResolvedValue();
  await pass(59_999);
  expect(lines).toEqual([]);
  await pass(300_000);
  expect(lines).toEqual(['Тренировка отменена: 5 марта · 10:00']);
  expect(notifyFreedSlots.mock.calls).toEqual([[[{ date: '2026-03-05', start: '10:00', end: '11:00' }]]]);
});

it.each(['offline', 'before a reload'])(
  'tells of a change made %s, once, and not of what the load brought',
  async (when) => {
    // The later load lacks this session too, as if another device had removed it, and its going
    // must not be told.
    const other = aSession({ id: 'se2', date: '2026-03-06' });
    const before = aState({ clients: [aClient()], sessions: [aSession(), other] });
    const load = vi.fn(async () => (when === 'offline' ? Promise.reject(noConnection()) : before));
    const { actions, save, store, lines } = await notifyingStore(before, {
      load,
      loadOffline: async () => ({ state: before, savedAt: '2026-03-01T10:00:00.000Z' }),
    });
    actions.deleteSession('se1');
    await pass(900);
    load.mockResolvedValue({ ...before, sessions: [] });
    // 23503 is PostgreSQL's foreign key violation, on which the store loads anew. Offline, the
    // retry loads first and the save after it is refused; otherwise the retry saves at once and is
    // refused. Either way a reload comes while the cancellation is still untold.
    save.mockRejectedValueOnce(refusal(409, '23503')).mockResolvedValue();
    store.saveStatus.get().retry();
    await pass(300_000);
    expect(store.getState().sessions).toEqual([]);
    expect(lines).toEqual(['Тренировка отменена: 5 марта · 10:00']);
  },
);

describe('an earlier page was closed before it could save', () => {
  const [known, other] = [aSession(), aSession({ id: 'se2', date: '2026-03-06' })];
  const at = '2026-03-01T10:00:00.000Z';
  const before = aState({ clients: [aClient()], sessions: [known, other] });
  const moved = { ...before, sessions: [{ ...known, time: '12:00' }, other] };
  const restoring = (...loads: readonly (readonly Session[] | null)[]) => {
    const left = [...loads];
    return () => {
      const sessions = left.shift();
      return sessions ? { at, sessions } : null;
    };
  };

  it('what it had done is told of once it is saved', async () => {
    // The load already brings 12:00, so the move shows only against the restored sessions, which
    // still have 10:00.
    const { lines, save } = await notifyingStore(moved, { takeRestoredUnsaved: restoring(before.sessions) });
    save.mockRejectedValueOnce(noConnection());
    await pass(300_000);
    expect(lines).toEqual(['Тренировка перенесена: 5 марта · 10:00 → 5 марта · 12:00']);
  });

  it('and what was done since in the offline copy is not told apart from it', async () => {
    const load = vi.fn<DataStore['load']>(() => Promise.reject(noConnection()));
    const { actions, state, store, lines } = await notifyingStore(moved, {
      load,
      loadOffline: async () => ({ state: moved, savedAt: at }),
      takeRestoredUnsaved: restoring(before.sessions),
    });
    // Three times meet here: 10:00 in the restored sessions, 12:00 in the offline copy and 16:00
    // now. Clients last knew 10:00, so one line must span 10:00 to 16:00 without the step between.
    actions.updateSession({ ...known, time: '16:00' });
    actions.deleteSession('se2');
    // Answers with the document as it stands, as though the edits had been laid over the server's
    // answer.
    load.mockImplementation(async () => state());
    store.saveStatus.get().retry();
    await pass(300_000);
    expect(lines).toEqual([
      'Тренировка перенесена: 5 марта · 10:00 → 5 марта · 16:00',
      'Тренировка отменена: 6 марта · 10:00',
    ]);
  });

  it('and nothing is told of what gives way to another device', async () => {
    const load = vi.fn<DataStore['load']>(async () => moved);
    const { store, lines } = await notifyingStore(moved, { load, takeRestoredUnsaved: restoring(before.sessions) });
    // This load has 10:00 again before the minute is over. From 10:00 to 10:00 is no change, so
    // the waiting move is dropped.
    load.mockResolvedValue(before);
    store.reload();
    await pass(300_000);
    expect(lines).toEqual([]);
  });
});

it('waits for the network with what was saved before it went', async () => {
  const { actions, lines } = await notifyingStore();
  actions.deleteSession('se1');
  // Lets the 900 ms debounce save the deletion first, so that only the network holds the line
  // back.
  await pass(900);
  vi.stubGlobal('navigator', { onLine: false });
  onTestFinished(() => void vi.unstubAllGlobals());
  await pass(60_000);
  expect(lines).toEqual([]);
  vi.unstubAllGlobals();
  await pass(60_000);
  expect(lines).toEqual(['Тренировка отменена: 5 марта · 10:00']);
});

it('sends at once when the page is hidden, or else with the save that ends while it is', async () => {
  const other = aSession({ id: 'se2', date: '2026-03-06' });
  const { actions, page, lines } = await notifyingStore({ sessions: [aSession(), other] });
  actions.deleteSession('se1');
  await pass(900);
  page('hidden');
  expect(lines).toHaveLength(1);
  page('visible');
  actions.deleteSession('se2');
  // This deletion is not saved yet, so hiding the page sends nothing. The save that ends later,
  // with the page still hidden, does.
  page('hidden');
  expect(lines).toHaveLength(1);
  await pass(900);
  expect(lines).toHaveLength(2);
  await pass(300_000);
  expect(lines).toHaveLength(2);
});

it('keeps no document of a load that brings nothing new', async () => {
  const { store } = await notifyingStore();
  // No line would be told here in any case, so the arguments of tellClients are read instead of
  // the lines.
  for (const _save of ['on the phone', 'and another']) {
    store.reload();
    await pass(900);
  }
  await pass(60_000);
  expect(vi.mocked(tellClients).mock.lastCall?.[0]).toEqual([]);
});

it('inside Telegram, which closes pages without a word, a cancelled session is told of within seconds of the save', async () => {
  vi.stubGlobal('window', { location: { search: '', hash: '#tgWebAppVersion=8.0' } });
  onTestFinished(() => void vi.unstubAllGlobals());
  const regulation = { ...aState().regulation, configuredAt: '2026-03-01T10:00:00.000Z' };
  const other = aSession({ id: 'se2', date: '2026-03-06' });
  const { actions, save, lines } = await notifyingStore({ regulation, sessions: [aSession(), other] });
  save.mockReturnValueOnce(after(20_000));
  actions.deleteSession('se1');
  // The slow save is still running at this point. Six seconds later the line is there, far sooner
  // than the usual minute.
  await pass(19_999);
  expect(lines).toEqual([]);
  await pass(6_000);
  expect(lines).toEqual(['Тренировка отменена: 5 марта · 10:00']);

  // Rules and plans are written in many steps.
  for (const cancellationWindowHours of [12, 24]) {
    actions.updateRegulation({ cancellationWindowHours });
    actions.updateSession({ ...other, programId: `p${cancellationWindowHours}` });
    await pass(59_000);
  }
  // It is 118 seconds since the first round but only 59 since the second, which began the wait
  // again. The next second completes the minute and adds two lines for the four edits.
  expect(lines).toHaveLength(1);
  await pass(1_000);
  expect(lines).toHaveLength(3);
});

it('tells of the answers and messages that a refresh has repeated, and not of what came with them', async () => {
  const request = aBookingRequest({ time: '12:00' });
  const confirmed = {
    ...request,
    status: 'confirmed',
    sessionId: 'se-br1',
    resolvedAt: '2026-03-02T09:00:01+00:00',
  } as const;
  // Written on another device, this message arrives with the refresh and must stay untold, while
  // the one sent below is listed beside it.
  const messages = [aMessage({ id: 'wm-elsewhere', body: 'С другого устройства' })];
  const { actions, lines } = await notifyingStore(
    { bookingRequests: [request] },
    {
      ...group('bookings', { confirm: async () => {}, listAll: async () => [confirmed] }),
      ...group('workoutMessages', { send: async (sent) => void messages.push(sent), listAll: async () => messages }),
    },
  );
  await actions.confirmBookingRequest('br1');
  await actions.sendWorkoutMessage({ sessionId: 'se1', body: 'Возьмите полотенце' });
  await actions.refreshBookingRequests();
  await actions.refreshAllWorkoutMessages();
  await pass(60_000);
  expect(lines).toEqual([expect.stringContaining('тренер подтвердил'), expect.stringContaining('Возьмите полотенце')]);
});

it('tells of an answer that went with its deleted session, before the cancellation and only once', async () => {
  const other = aSession({ id: 'se2', date: '2026-03-06' });
  const { actions, lines } = await notifyingStore({ sessions: [aSession(), other] });
  await actions.sendWorkoutMessage({ sessionId: 'se1', body: 'Возьмите паспорт' });
  await actions.sendWorkoutMessage({ sessionId: 'se2', body: 'Жду' });
  // The message went out before this move, yet its line names 12:00: the wording is made when the
  // clients are told, not when the coach writes.
  actions.updateSession({ ...other, time: '12:00' });
  actions.deleteSession('se1');
  await pass(60_000);
  actions.deleteSession('se2');
  await pass(60_000);
  expect(lines).toEqual([
    'Сообщение от тренера (тренировка 5 марта · 10:00): «Возьмите паспорт»',
    'Тренировка отменена: 5 марта · 10:00',
    'Тренировка перенесена: 6 марта · 10:00 → 6 марта · 12:00',
    'Сообщение от тренера (тренировка 6 марта · 12:00): «Жду»',
    'Тренировка отменена: 6 марта · 12:00',
  ]);
});

// The columns are how the session comes back, its time on the server, whether it is deleted again,
// the lines told and the starts of the hours offered.
it.each([
  ['stands as before', '10:00', false, [], []],
  ['had been moved', '12:00', false, ['Тренировка перенесена: 5 марта · 10:00 → 5 марта · 12:00'], ['10:00']],
  [
    'is deleted again',
    '10:00',
    true,
    ['Тренировка отменена: 5 марта · 10:00', expect.stringContaining('тренер подтвердил')],
    ['10:00'],
  ],
])('a deleted session that the server has kept was not cancelled: it %s', async (_, time, again, told, freed) => {
  const before = aState({
    clients: [aClient()],
    sessions: [aSession()],
    sessionExerciseOverrides: [{ sessionId: 'se1', programExerciseId: 'pe1', sets: 4 }],
    sessionExerciseOrders: { se1: ['e1'] },
    bookingRequests: [aCancelRequest()],
  });
  const load = vi.fn(async () => before);
  const { actions, state, store, lines, notifyFreedSlots } = await notifyingStore(before, { load });
  // The deletion is saved, yet the next load still has the session. Against the 10:00 that clients
  // know, the same time leaves nothing to tell, while 12:00 makes a move that frees 10:00.
  load.mockResolvedValue({ ...before, sessions: [aSession({ time })] });
  actions.deleteSession('se1');
  await pass(900);
  store.reload();
  await pass();
  // Shows that the load did bring the session back; otherwise the empty lists of the first row
  // would prove nothing.
  expect(state().sessions).toHaveLength(1);
  if (again) actions.deleteSession('se1');
  await pass(60_000);
  expect(lines).toEqual(told);
  // The calls nest as calls, arguments and slots, so flat(2) leaves a plain list of slots,
  // compared by their start alone.
  expect(notifyFreedSlots.mock.calls.flat(2)).toMatchObject(freed.map((start) => ({ start })));
});

it('offers no freed hour that somebody else was given after the next load', async () => {
  const load = vi.fn(async () => aState({ clients: [aClient()], sessions: [aSession()] }));
  const { actions, store, notifyFreedSlots } = await notifyingStore({}, { load });
  actions.deleteSession('se1');
  await pass(900);
  load.mockResolvedValue(aState({ clients: [aClient()] }));
  store.reload();
  await pass();
  // Takes the same hour that the deletion freed, before the minute is over, so there is nothing
  // left to offer.
  actions.addSessions([aSession({ id: 'se2' })]);
  await pass(60_000);
  expect(notifyFreedSlots).not.toHaveBeenCalled();
});

it('a load offers the hours that a client has given up by leaving, and only those that are free', async () => {
  const cancelled = aSession({ status: 'cancelled' });
  // Of three cancelled hours only 10:00 is offered. The one at 12:00 is taken by the other
  // client's session, and 15:00 belonged to a client who has not left.
  const { lines, notifyFreedSlots } = await notifyingStore({
    clients: [aClient({ clientLeftAt: '2026-03-02T08:00:00+00:00' }), aClient({ id: 'c2' })],
    sessions: [
      cancelled,
      { ...cancelled, id: 'taken', time: '12:00' },
      aSession({ id: 'now there', clientId: 'c2', time: '12:00' }),
      { ...cancelled, id: 'of another', clientId: 'c2', time: '15:00' },
    ],
  });
  expect(notifyFreedSlots.mock.calls).toEqual([[[{ date: '2026-03-05', start: '10:00', end: '11:00' }]]]);
  expect(lines).toEqual([]);
});
