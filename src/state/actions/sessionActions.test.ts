/*
 * Runs the session, booking, workout and friend actions against a settled store and checks the
 * state they leave behind. Most cases build a state from samples, call actions as a screen would,
 * and then compare the agenda or the sessions left on the packages. Server calls are replaced
 * group by group where their answer, delay or failure matters. The recurring rule is that two
 * clients who share a package in one slot cost it one session, whichever of them is marked, moved
 * or deleted first. Time is faked, so delayed answers arrive when a test lets time pass.
 */
import { describe, expect, it, vi } from 'vitest';
import type { AppState } from '@/model/records/appState';
import {
  aBookingRequest,
  aCancelRequest,
  aClient,
  aCoachWorkout,
  aContract,
  aFriendRequest,
  anEvent,
  anExecution,
  aSession,
  aSet,
  aState,
} from '@/model/testing/samples';
import type { SessionFacts } from '@/state/dataStore';
import { after, group, noConnection, pass, refusal, settledStore, withFakeClock } from '@/state/testing/runningStore';
import { coachWorkoutActions } from './coachWorkoutActions';

withFakeClock();

const clients = [aClient(), aClient({ id: 'c2' }), aClient({ id: 'c3' })];
/**
 * Client c1 owns the package ac1 and c2 is the partner on it; c3 stays outside, free to take over
 * a place or an hour.
 */
const pair = { clients, activeContracts: [aContract({ pairClientId: 'c2', sessionTypeSnapshot: 'pair' })] };
/**
 * Sorted, so the order of sessions in the slice does not matter. Dates, ids and packages are left
 * out, which is why two sessions on different days can give equal lines.
 */
const agenda = ({ sessions }: AppState) => sessions.map((it) => `${it.clientId} ${it.time} ${it.status}`).sort();

describe('sessions', () => {
  // Both packages fit the session, so without a contractId the choice is left to the coach and
  // addSession returns false.
  it('charges a held session, gives it back on deletion, and changes nothing while the package is in doubt', async () => {
    const activeContracts = [aContract(), aContract({ id: 'ac2' })];
    const { actions, state } = await settledStore(aState({ clients, activeContracts }));
    const left = () => state().activeContracts.map(({ sessionsLeft }) => sessionsLeft);
    const before = state();
    expect(actions.addSession(aSession({ status: 'done' }))).toBe(false);
    // Compares identity, not content: a refused session must not lead to a new state object at
    // all.
    expect(state()).toBe(before);
    expect(actions.addSession(aSession({ status: 'done', contractId: 'ac2' }))).toBe(true);
    expect(left()).toEqual([10, 9]);
    // The repeated id must give back one session, not two, and the unknown id none: ac2 goes from
    // 9 to 10, not to 11.
    actions.deleteRecurringSessions(['se1', 'se1', 'gone']);
    expect(left()).toEqual([10, 10]);
  });

  it('takes the partner along when one of a pair is planned or moved, not when the coach cancels him', async () => {
    const { actions, state } = await settledStore(aState(pair));
    const session = aSession({ contractId: 'ac1' });
    actions.addSession(session);
    actions.updateSession({ ...session, time: '12:00' });
    // updateSession skips the partner for the status cancelled. The move to 12:00 had already
    // taken c2 along, so he stays planned at the new time.
    actions.updateSession({ ...session, time: '12:00', status: 'cancelled' });
    expect(agenda(state())).toEqual(['c1 12:00 cancelled', 'c2 12:00 planned']);
  });

  // The second package has owner and partner the other way round: c2 bought it and c1 is the
  // partner. The two must still count as the same pair.
  it("keeps an hour of two together when it passes to the pair's next package, whoever has bought it", async () => {
    const used = aContract({ pairClientId: 'c2', serviceVariantId: 'sv1', sessionsLeft: 0 });
    const next = aContract({ id: 'ac2', clientId: 'c2', pairClientId: 'c1', serviceVariantId: 'sv1' });
    const session = aSession({ contractId: 'ac1' });
    const sessions = [session, { ...session, id: 'se2', clientId: 'c2' }];
    const { actions, state } = await settledStore(aState({ clients, activeContracts: [used, next], sessions }));
    // First one half passes to ac2 without a change of time. The move that follows has to find the
    // partner although his session was booked on ac1.
    actions.updateSession({ ...session, contractId: 'ac2', comment: 'Колено' });
    actions.updateSession({ ...session, contractId: 'ac2', time: '12:00' });
    expect(agenda(state())).toEqual(['c1 12:00 planned', 'c2 12:00 planned']);
    for (const it of state().sessions) actions.updateSession({ ...it, status: 'done' });
    // Two sessions are marked done but they share one slot, so ac2 drops from 10 to 9 and the used
    // package stays at 0.
    expect(state().activeContracts.map(({ sessionsLeft }) => sessionsLeft)).toEqual([0, 9]);
  });

  it('leaves the partner where he is when the hour of the other goes to a third client at another time', async () => {
    const { actions, state } = await settledStore(aState(pair));
    const session = aSession({ contractId: 'ac1' });
    actions.addSession(session);
    // Client, package and time change in one update. If the partner were matched by the new time
    // alone, c2 would be dragged to 12:00 with a session that is no longer his.
    actions.updateSession({ ...session, clientId: 'c3', contractId: null, time: '12:00' });
    expect(agenda(state())).toEqual(['c2 10:00 planned', 'c3 12:00 planned']);
  });

  // Both halves are held, yet the package is charged once, for se1. When se1 is undone or deleted
  // its charge is reversed, and since se2 was still held the slot has to be charged again, even
  // though the package is paused by then.
  it.each(['undone', 'deleted'])(
    'keeps a pair slot charged on a paused package when its charged half is %s',
    async (how) => {
      const { actions, state } = await settledStore(aState(pair));
      const held = aSession({ status: 'done', contractId: 'ac1' });
      actions.addSession(held);
      actions.addSession({ ...held, id: 'se2', clientId: 'c2' });
      actions.pauseContract('ac1');
      if (how === 'undone') actions.updateSession({ ...held, status: 'planned' });
      else actions.deleteSession(held.id);
      expect(state().activeContracts).toMatchObject([{ status: 'paused', sessionsLeft: 9 }]);
      // A balance of 9 would also be seen if nothing had happened. The last event proves that the
      // charge really passed to se2.
      expect(state().contractEvents.at(-1)).toMatchObject({ type: 'session_deducted', sessionId: 'se2' });
    },
  );

  // The update changes only the client and still names ac1, the package of the pair. The hour must
  // nevertheless be paid from ac3, which belongs to c3.
  it('charges the partner who stays when the charged half of a pair goes to a third client', async () => {
    const activeContracts = [...pair.activeContracts, aContract({ id: 'ac3', clientId: 'c3' })];
    const { actions, state } = await settledStore(aState({ clients, activeContracts }));
    const held = aSession({ status: 'done', contractId: 'ac1' });
    actions.addSession(held);
    actions.addSession({ ...held, id: 'se2', clientId: 'c2' });
    actions.updateSession({ ...held, clientId: 'c3' });
    // ac1 stays at 9 because c2 still held the slot, and ac3 goes from 10 to 9 for the third
    // client.
    expect(state().activeContracts.map(({ sessionsLeft }) => sessionsLeft)).toEqual([9, 9]);
  });

  it("hands the partner's planned sessions to the one who replaces him", async () => {
    const { actions, state } = await settledStore(aState(pair));
    actions.addSessions([aSession({ contractId: 'ac1' })]);
    const before = state();
    // Naming the partner who is already there must leave the very same state object, with no event
    // and no rewritten session.
    actions.replacePairMember('ac1', 'c2');
    expect(state()).toBe(before);
    actions.replacePairMember('ac1', 'c3');
    // addSessions had made the mirror session for c2; after the replacement that hour belongs to
    // c3, and c1 keeps his own.
    expect(agenda(state())).toEqual(['c1 10:00 planned', 'c3 10:00 planned']);
  });

  // Each row names the package on which the partner is replaced, the status of the first hour, and
  // the expected partner on the three dates in order. The first package holds one session, so it
  // covers 2 March and ac2 covers the other two: replacing on ac2 gives c2, c3, c3, and replacing
  // on ac1 gives c3, c2, c2.
  it.each([
    ['ac2', 'planned', ['c2', 'c3', 'c3']],
    ['ac2', 'done', ['c2', 'c3', 'c3']],
    ['ac1', 'planned', ['c3', 'c2', 'c2']],
    ['ac1', 'done', ['c3', 'c2', 'c2']],
  ] as const)(
    'splits a series between two blocks when the partner is replaced on %s, its first hour %s',
    async (replacedOn, status, partners) => {
      const ofPair = { pairClientId: 'c2', serviceVariantId: 'sv1' };
      const activeContracts = [
        aContract({ ...ofPair, sessionsTotal: 1, sessionsLeft: 1 }),
        aContract({ ...ofPair, id: 'ac2' }),
      ];
      // All six sessions name ac1, although it can pay for one slot only. Which package an hour
      // belongs to must therefore follow from the balance and not from contractId.
      const sessions = ['2026-03-02', '2026-03-03', '2026-03-09'].flatMap((date) =>
        ['c1', 'c2'].map((clientId) => aSession({ id: `${date} ${clientId}`, clientId, date, contractId: 'ac1' })),
      );
      const { actions, state } = await settledStore(aState({ clients, activeContracts, sessions }));
      // The first entry is the session of c1 on 2 March. With the status done, ac1 is already used
      // up before the replacement; with planned, it still has its one session to give.
      actions.updateSession(aSession({ ...sessions[0], status }));
      actions.replacePairMember(replacedOn, 'c3');
      expect(state().sessions.flatMap(({ clientId }) => (clientId === 'c1' ? [] : clientId))).toEqual(partners);
      // A first hour that is already done is not marked again, but its partner still is, and that
      // must not cost a second session.
      for (const it of state().sessions.filter((it) => it.status === 'planned')) {
        actions.updateSession({ ...it, status: 'done' });
      }
      const charges = state().contractEvents.filter(({ type }) => type === 'session_deducted');
      // Six held sessions make three slots and so three charges: one on ac1, then two on ac2. The
      // replacement must not shift this split.
      expect(charges.map(({ contractId }) => contractId)).toEqual(['ac1', 'ac2', 'ac2']);
    },
  );

  // While ac2 names no partner, the two held sessions in one slot count apart and take it from 10
  // to 8. Naming c2 makes them one pair, so one charge is given back and 9 remain. The other
  // package of the same two clients is not touched.
  it('charges an hour of two once as soon as the partner of their package is named', async () => {
    const activeContracts = [...pair.activeContracts, aContract({ id: 'ac2', sessionTypeSnapshot: 'pair' })];
    const contractEvents = [anEvent({ contractId: 'ac2', type: 'contract_activated' })];
    const { actions, state } = await settledStore(aState({ clients, activeContracts, contractEvents }));
    const left = () => state().activeContracts.map(({ sessionsLeft }) => sessionsLeft);
    const held = aSession({ status: 'done', contractId: 'ac2' });
    actions.addSession(held);
    actions.addSession({ ...held, id: 'se2', clientId: 'c2' });
    expect(left()).toEqual([10, 8]);
    actions.replacePairMember('ac2', 'c2');
    expect(left()).toEqual([10, 9]);
  });

  it('charges a slot once that is marked after its partner has been replaced', async () => {
    const past = aSession({ date: '2026-02-20', contractId: 'ac1' });
    const sessions = [past, { ...past, id: 'se2', clientId: 'c2' }];
    const { actions, state } = await settledStore(aState({ ...pair, sessions }));
    actions.replacePairMember('ac1', 'c3');
    // The sessions are saved as they were first made, so se2 still names c2 while the package
    // already names c3. The slot must still be recognised as one of the pair.
    for (const session of sessions) actions.updateSession({ ...session, status: 'done' });
    expect(state().activeContracts).toMatchObject([{ pairClientId: 'c3', sessionsLeft: 9 }]);
    actions.deleteSession('se1');
    // The first session marked carried the charge. Deleting it must pass the charge to the former
    // partner's session, which was held too.
    expect(state().contractEvents.at(-1)).toMatchObject({ type: 'session_deducted', sessionId: 'se2' });
  });

  // The ward's card names c1 as payer, so a third session in the same slot draws on the same
  // package. Owner and partner together cost one session and the ward another: 10 goes to 8.
  it('charges a ward of the owner apart on the day on which the partner is replaced', async () => {
    const ward = aClient({ id: 'ward', payerClientId: 'c1' });
    const sessions = ['c1', 'c2', 'ward'].map((clientId) =>
      aSession({ id: clientId, clientId, date: '2026-03-02', contractId: 'ac1' }),
    );
    const { actions, state } = await settledStore(aState({ ...pair, clients: [...clients, ward], sessions }));
    actions.replacePairMember('ac1', 'c3');
    for (const it of state().sessions) actions.updateSession({ ...it, status: 'done' });
    expect(state().activeContracts).toMatchObject([{ sessionsLeft: 8 }]);
  });

  // Covers the three orders in one day: the partner's half held before the replacement, the
  // owner's half held before it, and both halves held after it.
  it('charges each slot once on the day on which the partner is replaced', async () => {
    const slots = ['08:00', '10:00', '19:00'].map((time) =>
      aSession({ id: time, date: '2026-03-02', time, contractId: 'ac1' }),
    );
    const sessions = slots.flatMap((it) => [it, { ...it, id: `${it.id} partner`, clientId: 'c2' }]);
    const { actions, state } = await settledStore(aState({ ...pair, sessions }));
    const hold = (...ids: string[]) => {
      // Reads the sessions afresh on each call, so a half marked after the replacement is saved
      // with the client it has by then.
      for (const it of state().sessions.filter(({ id }) => ids.includes(id))) {
        actions.updateSession({ ...it, status: 'done' });
      }
    };
    hold('08:00 partner', '10:00');
    actions.replacePairMember('ac1', 'c3');
    hold('08:00', '10:00 partner', '19:00', '19:00 partner');
    // Three slots cost three sessions, 10 to 7, although six were marked done.
    expect(state().activeContracts).toMatchObject([{ sessionsLeft: 7 }]);
  });
});

describe('booking requests', () => {
  // The session made from br1 gets the id se-br1, which is how the later requests can name it
  // before it exists. The confirmations must therefore run in this order.
  it('keeps a booked pair together when the session is moved and then cancelled', async () => {
    const bookingRequests = [
      aBookingRequest(),
      aBookingRequest({ id: 'br2', kind: 'reschedule', targetSessionId: 'se-br1', time: '12:00' }),
      aCancelRequest({ id: 'br3', targetSessionId: 'se-br1' }),
    ];
    const { actions, state } = await settledStore(aState({ ...pair, bookingRequests }));
    await actions.confirmBookingRequest('br1');
    await actions.confirmBookingRequest('br2');
    expect(agenda(state())).toEqual(['c1 12:00 planned', 'c2 12:00 planned']);
    await actions.confirmBookingRequest('br3');
    // Here both are cancelled, whereas a cancellation that the coach makes through updateSession
    // leaves the partner planned.
    expect(agenda(state())).toEqual(['c1 12:00 cancelled', 'c2 12:00 cancelled']);
  });

  it('a series that a client has asked for is one in the calendar, and a single session is none', async () => {
    const bookingRequests = ['05', '12', '19'].map((day) =>
      aBookingRequest({ id: `br-${day}`, date: `2026-03-${day}` }),
    );
    const { actions, state } = await settledStore(aState({ clients, bookingRequests }));
    // Requests confirmed in one call form the series, and its group id follows the first of them:
    // br-05 gives rg-05. The request confirmed alone gets no group.
    await actions.confirmBookingRequest('br-05', 'br-12');
    await actions.confirmBookingRequest('br-19');
    const groups = new Map(state().sessions.map(({ date, recurrenceGroupId }) => [date.slice(-2), recurrenceGroupId]));
    expect([groups.get('05'), groups.get('12'), groups.get('19')]).toEqual(['rg-05', 'rg-05', undefined]);
  });

  // Only the wish to cancel this very session is settled. The one for se2 stays pending, and so
  // does the wish to move se1, since cancelling or deleting is not what it asked for.
  it.each(['cancelled', 'deleted'])('a wish to cancel is granted when the session is %s', async (how) => {
    const sessions = [aSession(), aSession({ id: 'se2', time: '12:00' })];
    const bookingRequests = [
      aCancelRequest(),
      aCancelRequest({ id: 'br2', targetSessionId: 'se2' }),
      aBookingRequest({ id: 'br3', kind: 'reschedule', targetSessionId: 'se1' }),
    ];
    const { actions, state } = await settledStore(aState({ clients, sessions, bookingRequests }));
    if (how === 'deleted') actions.deleteSession('se1');
    else actions.updateSession(aSession({ status: 'cancelled' }));
    expect(state().bookingRequests.map(({ status }) => status)).toEqual(['confirmed', 'pending', 'pending']);
  });

  // A wish counts as granted when session, client and new time all match. The second asks for
  // 13:00 and the third comes from c2, so moving c1 to 12:00 leaves both pending.
  it('a wish to move is granted when the session is moved there, and only then', async () => {
    const wish = { kind: 'reschedule', targetSessionId: 'se1', time: '12:00' } as const;
    const bookingRequests = [
      aBookingRequest(wish),
      aBookingRequest({ ...wish, id: 'later', time: '13:00' }),
      aBookingRequest({ ...wish, id: 'another', clientId: 'c2' }),
    ];
    const { actions, state } = await settledStore(aState({ clients, sessions: [aSession()], bookingRequests }));
    actions.updateSession(aSession({ time: '12:00' }));
    expect(state().bookingRequests.map(({ status }) => status)).toEqual(['confirmed', 'pending', 'pending']);
  });

  it('nobody joins a session whose new client was not asked', async () => {
    const bookingRequests = [aBookingRequest({ clientId: 'c2', sharedWithSessionId: 'se1' })];
    const { actions, state } = await settledStore(aState({ clients, sessions: [aSession()], bookingRequests }));
    // A changed comment keeps the client, so the request to share the session must stay exactly as
    // it was. Only the change to c3 below may touch it.
    actions.updateSession(aSession({ comment: 'колено' }));
    expect(state().bookingRequests).toEqual(bookingRequests);
    actions.updateSession(aSession({ clientId: 'c3' }));
    expect(state().bookingRequests).toMatchObject([{ sharedWithSessionId: '' }]);
  });

  // c1 has a package with c2, and a new booking of his would bring c2 along. Joining the hour of
  // c3 must not, so two sessions are expected and not three.
  it('who joins another client comes without the partner of his pair package', async () => {
    const host = aSession({ clientId: 'c3' });
    const bookingRequests = [aBookingRequest({ sharedWithSessionId: host.id })];
    const { actions, state } = await settledStore(aState({ ...pair, sessions: [host], bookingRequests }));
    await actions.confirmBookingRequest('br1');
    expect(agenda(state())).toEqual(['c1 10:00 planned', 'c3 10:00 planned']);
  });

  it('books no client twice for one hour, and leaves none of his requests open', async () => {
    const asked = ['05', '12', '19'].map((day) => aBookingRequest({ id: `br-${day}`, date: `2026-03-${day}` }));
    // One session already stands at the very time asked for, and the other begins at 09:30 on the
    // 12th, in the way of the request for 10:00 that day.
    const sessions = [aSession(), aSession({ id: 'se2', date: '2026-03-12', time: '09:30' })];
    const { actions, state } = await settledStore(aState({ ...pair, sessions, bookingRequests: asked }));
    await actions.confirmBookingRequest('br-12');
    // Confirmed alone, the request that clashes changes nothing and stays open for the coach to
    // decide.
    expect(state().bookingRequests).toEqual(asked);
    await actions.confirmBookingRequest(...asked.map(({ id }) => id));
    // Within a series each request gets its own outcome: the first is tied to the session that was
    // already there, the clashing one is declined, and the last gets a new session.
    expect(state().bookingRequests).toMatchObject([
      { status: 'confirmed', sessionId: 'se1' },
      { status: 'declined', sessionId: null },
      { status: 'confirmed', sessionId: 'se-19' },
    ]);
    // The partner comes along to what is new, and not to a session that his friend had alone.
    expect(agenda(state())).toEqual(['c1 09:30 planned', 'c1 10:00 planned', 'c1 10:00 planned', 'c2 10:00 planned']);
  });

  it('sends an accepted request once at a time, and again after a failure', async () => {
    // The first send fails and later ones succeed.
    const confirm = vi.fn(async () => {}).mockRejectedValueOnce(noConnection());
    const accepted = aState({ clients, bookingRequests: [aBookingRequest({ status: 'accepted' })] });
    const { actions, state } = await settledStore(accepted, group('bookings', { confirm }));
    expect(state().sessions).toEqual([]);
    await Promise.all([actions.confirmBookingRequest('br1'), actions.confirmBookingRequest('br1')]);
    // Two sends in all, the failed one and one that worked: the two simultaneous calls share a
    // send, and a single session comes of it.
    expect([confirm.mock.calls.length, state().sessions.length]).toEqual([2, 1]);
  });

  // The refresh reports the request as confirmed while the answer to the confirmation is still on
  // its way. The session must be made once, neither lost nor doubled when the answer arrives.
  it('gets its session when a refresh has overtaken the answer', async () => {
    const bookings = group('bookings', {
      confirm: () => after(1000),
      listAll: async () => [aBookingRequest({ status: 'confirmed' })],
    });
    const { actions, state } = await settledStore(aState({ clients, bookingRequests: [aBookingRequest()] }), bookings);
    // Not awaited on purpose: the refresh has to run during the 1000 ms in which the answer is
    // pending.
    void actions.confirmBookingRequest('br1');
    await actions.refreshBookingRequests();
    await pass(1000);
    expect(agenda(state())).toEqual(['c1 10:00 planned']);
  });

  it('gets its session from a refresh when the answer never came', async () => {
    // The send fails here although the server's list shows the request as confirmed, as when only
    // the answer is lost. Until the refresh there is no session.
    const bookings = group('bookings', {
      confirm: () => Promise.reject(noConnection()),
      listAll: async () => [aBookingRequest({ status: 'confirmed' })],
    });
    const { actions, state } = await settledStore(aState({ clients, bookingRequests: [aBookingRequest()] }), bookings);
    await expect(actions.confirmBookingRequest('br1')).rejects.toThrow();
    expect(agenda(state())).toEqual([]);
    await actions.refreshBookingRequests();
    expect(agenda(state())).toEqual(['c1 10:00 planned']);
  });

  it('moves a session late, and takes back nothing that the coach has done with it meanwhile', async () => {
    const sessions = ['se1', 'se2', 'se3'].map((id) => aSession({ id, time: '09:00' }));
    const requests = sessions.map(({ id }) =>
      aBookingRequest({ id: `br-${id}`, kind: 'reschedule', targetSessionId: id }),
    );
    const bookings = group('bookings', {
      confirm: () => Promise.reject(noConnection()),
      listAll: async () => requests.map((request) => ({ ...request, status: 'confirmed' as const })),
    });
    const { actions, state } = await settledStore(aState({ clients, sessions, bookingRequests: requests }), bookings);
    await expect(actions.confirmBookingRequest(...requests.map(({ id }) => id))).rejects.toThrow();
    // Between the failed send and the refresh the coach comments on one session, holds the second
    // and deletes the third. The late move may change only the first.
    actions.updateSession(aSession({ id: 'se1', time: '09:00', comment: 'колено' }));
    actions.updateSession(aSession({ id: 'se2', time: '09:00', status: 'done' }));
    actions.deleteSession('se3');
    await actions.refreshBookingRequests();
    // The first gets its new time and keeps the comment, the second stays done. The list must
    // match in length too, so a revived se3 would fail here.
    expect(state().sessions).toMatchObject([
      { id: 'se1', time: '10:00', comment: 'колено' },
      { id: 'se2', status: 'done' },
    ]);
  });
});

describe('a workout', () => {
  // Both sets belong to the first exercise and the second has none, so only the first counts as
  // begun. One set is the coach's and the other was recorded by the client, which decides whether
  // deleting it needs the server.
  const marked = aState({
    clients,
    sessions: [aSession()],
    exerciseExecutions: [anExecution(), anExecution({ id: 'ee2', exerciseId: 'e2', exerciseIndex: 1 })],
    workoutSets: [aSet(), aSet({ id: 'ws2', setIndex: 1, recordedBy: 'client' })],
    coachWorkouts: [aCoachWorkout()],
  });

  it("keeps a client's set that the server refuses to remove", async () => {
    const removeClientSet = () => Promise.reject(refusal(403));
    const { actions, state } = await settledStore(marked, group('workoutSets', { removeClientSet }));
    // The coach's own set goes although every removal on the server is refused, so this deletion
    // cannot depend on it. The client's set does depend on it and stays.
    await actions.deleteWorkoutSet('ws1');
    await expect(actions.deleteWorkoutSet('ws2')).rejects.toThrow('403');
    expect(state().workoutSets.map(({ id }) => id)).toEqual(['ws2']);
  });

  it("deletes a set that both marked at once, the client's row on the server first", async () => {
    // ws1 and mark are two rows for one set, the coach's and the client's; ws2 is the next set and
    // must survive.
    const both = {
      ...marked,
      workoutSets: [aSet(), aSet({ id: 'mark', recordedBy: 'client' }), aSet({ id: 'ws2', setIndex: 1 })],
    };
    // Looked up anew at each removal, so assigning another function below turns the failing server
    // into a working one.
    let answer = (): Promise<void> => Promise.reject(noConnection());
    const removed: string[] = [];
    const { actions, state } = await settledStore(
      both,
      group('workoutSets', { removeClientSet: (id) => answer().then(() => void removed.push(id)) }),
    );
    await expect(actions.deleteWorkoutSet('ws1')).rejects.toThrow();
    // After the failure the coach's row is still there as well. Had it been removed first, the set
    // would be half deleted.
    expect(state().workoutSets).toHaveLength(3);
    answer = () => Promise.resolve();
    await actions.deleteWorkoutSet('ws1');
    expect([removed, state().workoutSets.map(({ id }) => id)]).toEqual([['mark'], ['ws2']]);
  });

  it('pushes its marks one push after another, each with the newest, whatever became of the last', async () => {
    // Each push takes 1000 ms and then fails, so the second shows both that it waits and that a
    // failure does not stop the queue.
    const pushCoachFacts = vi.fn((_: SessionFacts) => after(1000).then(() => Promise.reject(noConnection())));
    const { actions } = await settledStore(marked, group('workoutSets', { pushCoachFacts }));
    actions.pushSessionFacts('se1');
    actions.pushSessionFacts('se1');
    await pass(500);
    actions.addWorkoutSet(aSet({ id: 'ws3', setIndex: 2 }));
    await pass(500);
    // The third set is added while the first push is under way. The second push sends 3 sets
    // because it gathers its facts when it starts; gathered when it was asked for, they would be
    // 2.
    expect(pushCoachFacts.mock.calls.map(([facts]) => facts.workoutSets.length)).toEqual([2, 3]);
  });

  it('completes only the exercises that were begun, and opens them again with the session', async () => {
    const { actions, state } = await settledStore(marked);
    const completed = () => state().exerciseExecutions.map((it) => it.completedManually);
    actions.updateSession(aSession({ status: 'done' }));
    // Completes the executions whose exercise has at least one set in the session, so the second
    // stays as it was.
    actions.finalizeSessionExercises('se1');
    expect(completed()).toEqual([true, undefined]);
    // Kept to check by identity that reopening the session does not rewrite an execution that was
    // never completed.
    const [, untouched] = state().exerciseExecutions;
    actions.updateSession(aSession());
    expect(completed()).toEqual([undefined, undefined]);
    expect(state().exerciseExecutions[1]).toBe(untouched);
  });

  it("of the coach's own stays in his slice and never asks the server", async () => {
    const { actions, state } = await settledStore(marked, {
      ...group('exerciseGoals', {}),
      ...group('workoutSets', {}),
    });
    // The same workout calls, bound to the coach's own workout: its id stands where a session id
    // would.
    const own = coachWorkoutActions(actions, state, 'cw1');
    const { workoutSets, exerciseGoals } = state();
    expect(own.selectSessionExercise(anExecution({ id: 'own1', sessionId: 'cw1' }))).toBe('own1');
    // The exercise was already picked the line before, so the second pick changes nothing and
    // returns null instead of an id.
    expect(own.selectSessionExercise(anExecution({ id: 'own2', sessionId: 'cw1' }))).toBeNull();
    own.addWorkoutSet(aSet({ id: 'own-set', sessionId: 'cw1' }));
    // Has to come after the set is added, since an exercise without sets is not completed.
    own.finalizeSessionExercises('cw1');
    own.setExerciseSetup('c1', 'e1', 'Сиденье 4');
    await own.setExerciseGoal('c1', 'e1', 'weight', 100);
    await own.refreshClientFacts('cw1');
    // The clients' sets and goals must equal those read beforehand, while the new set lands in the
    // workout itself and the setup and goal in the coach's own memory.
    expect(state()).toMatchObject({
      workoutSets,
      exerciseGoals,
      coachWorkouts: [{ executions: [{ completedManually: true }], sets: [{ id: 'own-set' }] }],
      coachWorkoutMemory: { setups: [{ setup: 'Сиденье 4' }], goals: [{ value: 100 }] },
    });
  });
});

// A card id from the server means acceptance and adds a client to the three there are; null means
// that the request is gone, and no card is added.
it.each([
  ['c9', 'accepted', 4],
  [null, 'withdrawn', 3],
])('a friend for whom the server gives the card %s is %s', async (cardId, outcome, cards) => {
  const waiting = aState({ clients, friendRequests: [aFriendRequest({ status: 'pending' })] });
  const { actions, state } = await settledStore(waiting, group('friendRequests', { accept: async () => cardId }));
  expect(await actions.acceptFriendRequest('fr1')).toBe(outcome);
  expect([state().friendRequests[0]?.status, state().clients.length]).toEqual([outcome, cards]);
});

it('a former client who comes back as a friend leaves the archive', async () => {
  let card = aClient({ status: 'archived' });
  const { actions, state } = await settledStore(aState(), {
    // Reads the card at the time of loading, so a load after the acceptance brings the active one.
    load: async () => aState({ clients: [card], friendRequests: [aFriendRequest({ status: 'pending' })] }),
    ...group('friendRequests', {
      async accept() {
        card = aClient();
        return card.id;
      },
    }),
  });
  await actions.acceptFriendRequest('fr1');
  // Lets the work that follows the acceptance finish before the client's status is checked.
  await pass();
  expect(state().clients).toMatchObject([{ status: 'active' }]);
});
