/**
 * A coach works on a phone and a laptop, each with a line that comes and goes, while a client marks sets on his own phone.
 * In the end all of them show what the coach decided and corrected last, and all that was typed and not deleted by him.
 *
 * HISTORY_SEEDS=1-50 HISTORY_STEPS=110 makes longer and more histories.
 */
import { expect, test, vi } from 'vitest';
import { sumOf } from '@/core/arithmetic';
import { sameValue } from '@/core/fields';
import { createId } from '@/core/ids/createId';
import { toDbId } from '@/core/ids/dbIds';
import { clientExecutionId, clientWorkoutSetId } from '@/core/ids/derivedIds';
import { FetchTimeoutError } from '@/core/rest/transport';
import { sessionDeductedUnits } from '@/model/money/contracts/deductedUnits';
import type { Session, SessionStatus } from '@/model/records/session';
import type { WorkoutSet } from '@/model/records/workout';
import { aClient, aContract, anEvent, anExecution, aSession, aSet, aState } from '@/model/testing/samples';
import { markChange } from '@/model/workouts/marks/markChanges';
import { nextSetIndex, rowsOfSet, setsOfSession } from '@/model/workouts/session/sessionSets';
import { executionsOfSession, setRowsOfSession } from '@/model/workouts/workoutIndex';
import type { WorkoutRows } from '@/model/workouts/workoutRecords';
import { loadSessionMarks, writeClientMarkChange } from '@/persistence/client/myMarks';
import type { TestUser } from '../../local/testBackend';
import { setUpApplication } from '../persistence/application';
import { takeCard } from '../support/people';
import { coachWith, type Device, newDevice } from './devices';
import { AT, BUILTIN_EXERCISE } from './everySlice';
import { launch, type Running } from './launch';

/**
 * Plays random but repeatable histories on two devices of one coach and keeps its own books of
 * what should come out. Each step picks a place and lets `act` do something there, while a
 * replaced `fetch` decides how many requests of that device get through. The acts record what was
 * typed, deleted, corrected and decided, and `noteSaved` turns the coach's open decisions into
 * expected ones. In the end both places save and start again twice, and their states, the client's
 * view and the stored contract are checked against the books. All mismatches are gathered first
 * and reported together with the log of steps.
 */
const app = setUpApplication();
/**
 * '1-3' gives the seeds 1, 2 and 3. A single number such as '7' leaves the end of the range empty,
 * which then falls back to the start, and only history 7 runs.
 */
const [firstSeed = 1, lastSeed = firstSeed] = (process.env['HISTORY_SEEDS'] ?? '1-3').split('-').map(Number);
const SEEDS = Array.from({ length: lastSeed - firstSeed + 1 }, (_, at) => firstSeed + at);
const STEPS = Number(process.env['HISTORY_STEPS'] ?? 30);
const PACKAGE_SIZE = 500;
const OTHER_EXERCISE = 'bi-deadlift';
/**
 * 'done' is listed twice and so is drawn in 2 of 7 cases. The two cancelled entries are the same
 * status with and without a charge; `act` takes them apart.
 */
const MARKS = ['planned', 'done', 'done', 'solo', 'no_show', 'cancelled for free', 'cancelled with a charge'] as const;

interface Place {
  readonly name: string;
  readonly device: Device;
  readonly user: TestUser;
  /**
   * Replaced at each start of the app, so functions have to read it from the place each time and
   * not hold on to it between steps.
   */
  running: Running;
  /** The step in which it last read what the server has. */
  readAt: number;
  /** What the coach has decided here since the last save, and what the server had then. */
  readonly open: Map<string, OpenDecision>;
}

/**
 * What the end check compares for a session. The charge is part of it, because a cancelled session
 * can be charged or not.
 */
interface Decision {
  readonly status: SessionStatus;
  readonly isCharged: boolean;
}

/**
 * Null stands for a session that isn't there, so a deletion is a decision of null.
 */
interface OpenDecision {
  readonly decision: Decision | null;
  readonly before: Decision | null;
  /** The step. */
  readonly madeAt: number;
}

/** The other place knows of it when it has read since it was saved. */
interface Deed {
  readonly place: Place;
  /**
   * Infinity until the place has saved, so an unsaved deed counts as unknown to everybody else.
   */
  savedAt: number;
}

test.each(SEEDS)(`history %i of ${STEPS} steps`, { timeout: 600_000 }, async (seed) => {
  // A multiplicative generator: the same seed gives the same draws. The product stays below 2^53,
  // so it is exact. Seed 1 starts at 7919, the first draw makes it 382258049, and its remainder by
  // 2 is 1, so the first step goes to the laptop. A seed of 0 would give nothing but zeros.
  let last = seed * 7919;
  function random(below: number): number {
    last = (last * 48_271) % 2_147_483_647;
    return last % below;
  }
  // An empty list gives undefined, since a remainder by 0 is NaN and no index. The draw still
  // moves the generator on.
  const oneOf = <T>(list: readonly T[]): T | undefined => list[random(list.length)];

  const clients = [1, 2, 3, 4].map(() => aClient({ id: createId('c') }));
  // The first client is the one who has the contract and signs in on a phone of his own.
  const [memberId = ''] = clients.map(({ id }) => id);
  const contract = aContract({
    id: createId('ac'),
    clientId: memberId,
    serviceVariantId: null,
    sessionsTotal: PACKAGE_SIZE,
    sessionsLeft: PACKAGE_SIZE,
  });
  const activation = anEvent({
    id: createId('ce'),
    contractId: contract.id,
    type: 'contract_activated',
    createdAt: AT,
  });
  // As the callback of `map` it receives the index as the hour: the member's three sessions are at
  // 10:00, 11:00 and 12:00, those of the others at 13:00 to 15:00.
  const planned = (clientId: string, hour: number) =>
    aSession({ id: createId('se'), clientId, date: '2026-03-05', time: `${10 + hour}:00` });
  const sessions = [memberId, memberId, ...clients.map(({ id }) => id)].map(planned);
  const books = aState({ clients, sessions, activeContracts: [contract], contractEvents: [activation] });
  const { coach, device } = await coachWith(app.backend(), books);
  const member = await takeCard(app.backend(), coach, { coach_id: coach.id, client_id: toDbId(memberId) });
  // In a history moments count, and all its clocks are one.
  await app.backend().sql(`create or replace function app.is_typed_later(p_time numeric, p_than numeric) returns boolean
    language sql immutable set search_path = '' as 'select p_time > p_than'`);

  // How many more requests of each device get through. The one after them arrives, but its answer does not.
  const lines = new Map<string, number>();
  // Taken before the stub is set, because the stub itself has to reach the real one.
  const send = fetch;
  // Devices are told apart by their token, and one without an entry passes freely. With 2 left,
  // two requests are answered, the third arrives but throws, and later ones are never sent. The
  // count goes down before anything is awaited, so parallel requests don't share a place in it.
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
    const token = new Headers(init.headers).get('authorization')?.replace('Bearer ', '') ?? '';
    const left = lines.get(token) ?? Infinity;
    lines.set(token, left - 1);
    if (left > 0) return send(url, init);
    if (left === 0) await send(url, init);
    throw new FetchTimeoutError();
  });

  // Short names keep the log readable: c0 to c3 for the clients, s0 to s5 for the first sessions.
  const names = new Map([...clients, ...sessions].map(({ id }, at) => [id, at < 4 ? `c${at}` : `s${at - 4}`]));
  const nameOf = (id: string) => names.get(id) ?? id;
  const log: string[] = [];
  let step = 0;

  /** Absent where two readings are fair. */
  const decided = new Map<string, Decision | null>();
  const decidedAt = new Map<string, number>();
  const deeds = new Map<string, Deed[]>();
  // All ids that have to be found in the end. Whatever the coach deletes is taken out again.
  const typed = new Set(sessions.map(({ id }) => id));
  /** By the client's mark: its exercise, which takes it along where the coach takes it out before he has seen the mark. */
  const exerciseOfMark = new Map<string, string>();
  // Pairs of session and exercise that the coach has taken out or replaced. A client's mark under
  // such a pair may be missing in the end.
  const takenOut = new Set<string>();
  /** By set: the weight that the coach has entered last. */
  const corrected = new Map<string, number>();
  // `knownUntil` is the step of the deleting place's last reading. What others saved later it
  // could not know of.
  const deleted = new Map<string, { readonly place: Place; readonly clientId: string; readonly knownUntil: number }>();

  // Recorded under the session and often under its client too, since the end check looks up both
  // before it blames a deletion for being undone.
  function note(place: Place, ...ids: string[]): void {
    for (const id of ids) deeds.set(id, [...(deeds.get(id) ?? []), { place, savedAt: Infinity }]);
  }

  function shown({ running }: Place, id: string): Decision | null {
    const { sessions, contractEvents } = running.state();
    const session = sessions.find((it) => it.id === id);
    return session ? { status: session.status, isCharged: sessionDeductedUnits(contractEvents, id) > 0 } : null;
  }

  // Call it after the change, with the state from before it. Several changes between two saves
  // become one: the first `before` stays and the decision is the latest.
  function decide(place: Place, id: string, before: Decision | null): void {
    place.open.set(id, { before: place.open.get(id)?.before ?? before, decision: shown(place, id), madeAt: step });
  }

  // The line is open only during the start and is cut again afterwards, so nothing leaves the
  // device between the acts.
  async function openApp(place: Place, online: boolean): Promise<void> {
    place.running.close();
    lines.set(place.user.accessToken, online ? Infinity : -1);
    place.running = await launch(place.device, { offline: !online });
    // A start with a connection counts as a save, because it also sends what the device had left
    // unsaved.
    if (online) noteSaved(place);
    lines.set(place.user.accessToken, -1);
    if (online) place.readAt = step;
  }

  async function save(place: Place): Promise<void> {
    lines.set(place.user.accessToken, Infinity);
    await place.running.saved();
    noteSaved(place);
    lines.set(place.user.accessToken, -1);
  }

  /** Some of the requests arrive. Of the last of them the device doesn't hear. */
  async function saveInPart(place: Place): Promise<void> {
    const { accessToken } = place.user;
    // Between 0 and 11 requests are answered and the next one is lost on its way back. The count
    // then falls below 0, which is what `isCut` waits for.
    lines.set(accessToken, random(12));
    const isCut = () => (lines.get(accessToken) ?? 0) < 0;
    // A save without a line may not finish, so the step also ends as soon as the line is cut. A
    // save that needs fewer requests wins the race instead.
    await Promise.race([place.running.saved(), vi.waitUntil(isCut, { timeout: 60_000 })]);
    lines.set(accessToken, -1);
  }

  function noteSaved(place: Place): void {
    for (const [id, { decision, before, madeAt }] of place.open) {
      // The other place has decided later, and was the first to save it.
      if (madeAt < (decidedAt.get(id) ?? 0)) continue;
      decidedAt.set(id, madeAt);
      // What was taken back before it was sent is no decision for the server, and may be one for the coach.
      if (sameValue(decision, before)) decided.delete(id);
      else decided.set(id, decision);
    }
    place.open.clear();
    // The minimum keeps the first save: Infinity becomes the current step, and an earlier step
    // stays.
    for (const deed of [...deeds.values()].flat())
      if (deed.place === place) deed.savedAt = Math.min(deed.savedAt, step);
  }

  // Only the books change here. It has to run before the sessions are deleted, because it reads
  // their decisions and sets from the state of the app.
  function remove(place: Place, ids: readonly string[]): void {
    const { sessions, workoutSets } = place.running.state();
    for (const { id, clientId } of sessions.filter((it) => ids.includes(it.id))) {
      place.open.set(id, { before: shown(place, id), decision: null, madeAt: step });
      deleted.set(id, { place, clientId, knownUntil: place.readAt });
      typed.delete(id);
      dropped(setRowsOfSession(workoutSets, id));
    }
  }

  async function act(place: Place): Promise<string> {
    const { running } = place;
    const { sessions, clients, exerciseExecutions, workoutSets } = running.state();
    // Session, client and kind of deed are drawn in each step, even where the deed needs none of
    // them.
    const session = oneOf(sessions);
    const client = oneOf(clients.filter(({ status }) => status !== 'deleted')) ?? aClient();
    const deed = random(150);
    if (deed < 35) {
      // In three of four cases one of the member's sessions, because only he has a package from
      // which charges are deducted.
      const own = random(4) > 0 ? oneOf(sessions.filter(({ clientId }) => clientId === memberId)) : oneOf(sessions);
      const mark = oneOf(MARKS) ?? 'done';
      if (!own) return 'finds nothing to mark';
      // Other marks leave `lateCancelCharge` undefined; it is true or false only for the two kinds
      // of cancelling.
      const [status, lateCancelCharge] =
        mark === 'cancelled for free' || mark === 'cancelled with a charge'
          ? (['cancelled', mark !== 'cancelled for free'] as const)
          : [mark];
      const before = shown(place, own.id);
      running.updateSession({ ...own, status }, { lateCancelCharge });
      // Marking a session as what it already is makes no decision, so it can't outdo an earlier
      // one from the other place.
      if (!sameValue(before, shown(place, own.id))) decide(place, own.id, before);
      note(place, own.id, own.clientId);
      return `marks ${nameOf(own.id)} ${mark}`;
    }
    if (deed < 43) {
      if (!session) return 'finds nothing to comment on';
      running.updateSession({ ...session, comment: `step ${step}` });
      note(place, session.id);
      return `comments on ${nameOf(session.id)}`;
    }
    if (deed < 51) {
      const booked = planned(client.id, random(10));
      names.set(booked.id, `s${names.size}`);
      running.addSession(booked);
      typed.add(booked.id);
      note(place, client.id, booked.id);
      return `books ${nameOf(booked.id)} for ${nameOf(client.id)}`;
    }
    if (deed < 61) {
      if (!session) return 'finds nothing to record in';
      // An exercise already in the session is used if there is one. Otherwise one is added along
      // with the set, since the end check counts a set as shown only when its exercise is there.
      const begun = oneOf(executionsOfSession(exerciseExecutions, session.id));
      const own = { sessionId: session.id, exerciseId: begun?.exerciseId ?? BUILTIN_EXERCISE };
      const set = aSet({ ...own, id: createId('ws') });
      names.set(set.id, `set${names.size}`);
      if (!begun) running.addExerciseExecution(anExecution({ ...own, id: createId('ee') }));
      running.addWorkoutSet(set);
      typed.add(set.id);
      note(place, session.id, session.clientId);
      return `records ${nameOf(set.id)} in ${nameOf(session.id)}`;
    }
    if (deed < 67) {
      if (!session) return 'finds nothing to delete';
      remove(place, [session.id]);
      running.deleteSession(session.id);
      return `deletes ${nameOf(session.id)}`;
    }
    if (deed < 71) {
      // His card holds the contract and his sign-in, on which the later checks depend.
      if (client.id === memberId) return 'keeps the member';
      remove(
        place,
        sessions.filter(({ clientId }) => clientId === client.id).map(({ id }) => id),
      );
      await running.removeClient(client.id);
      return `removes ${nameOf(client.id)}`;
    }
    if (deed < 82) {
      lines.set(place.user.accessToken, Infinity);
      // 67 to 76 refresh each workout before saving, 77 to 81 only save. The line has to be open
      // before the refreshing.
      const isLooking = deed < 77;
      if (isLooking) for (const { id } of sessions) await look(running, id);
      await save(place);
      return isLooking ? 'looks at its workouts and saves' : 'saves';
    }
    if (deed < 100) {
      // 82 to 91 start with a connection, 92 to 99 from the offline copy.
      await openApp(place, deed < 92);
      return deed < 92 ? 'opens the app' : 'opens the app offline';
    }
    if (deed < 110) {
      await saveInPart(place);
      return 'loses the line in the middle of a save';
    }
    // The larger values are taken first: from 140 the client marks, from 120 a set is corrected or
    // replaced, and 110 to 119 remain for the exercises below.
    if (deed >= 140) return clientMarks(place, deed >= 145);
    if (deed >= 120) return handleMark(place, deed);
    const execution = oneOf(exerciseExecutions);
    if (!execution) return 'finds no exercise';
    const { sessionId, exerciseId } = execution;
    takenOut.add(`${sessionId} ${exerciseId}`);
    note(place, sessionId);
    if (deed < 115) {
      // Only taking the exercise out ends the expectation for its sets. When it is replaced below
      // they stay in `typed`, so they still have to be shown in the end.
      dropped(setRowsOfSession(workoutSets, sessionId).filter((set) => set.exerciseId === exerciseId));
      running.deleteExerciseExecution(execution.id);
      return `takes ${exerciseId} out of ${nameOf(sessionId)}`;
    }
    const other = exerciseId === BUILTIN_EXERCISE ? OTHER_EXERCISE : BUILTIN_EXERCISE;
    running.selectSessionExercise({ ...execution, id: createId('ee'), exerciseId: other }, execution.id);
    return `puts ${other} in the place of another in ${nameOf(sessionId)}`;
  }

  async function look({ refreshClientFacts, refreshCoachRows }: Running, sessionId: string): Promise<void> {
    await refreshClientFacts(sessionId);
    await refreshCoachRows(sessionId);
  }

  async function clientMarks(place: Place, isFollowed: boolean): Promise<string> {
    // Asks the server and not the place, because the client sees only sessions that have arrived
    // there.
    const stored = await app.backend().sql('select id from sessions where client_id = $1', [toDbId(memberId)]);
    const sessionId = oneOf([...names.keys()].filter((id) => stored.some((row) => row['id'] === toDbId(id))));
    if (!sessionId) return 'waits while the client finds no session';
    const rows = await loadSessionMarks(sessionId, member);
    const exerciseId = rows.exerciseExecutions[0]?.exerciseId ?? BUILTIN_EXERCISE;
    const own = { sessionId, exerciseId, recordedBy: 'client' } as const;
    const setIndex = nextSetIndex(rows.workoutSets.filter((set) => set.exerciseId === exerciseId));
    // The id follows from session, exercise and index, so it isn't drawn anew the way the coach's
    // sets are.
    const set = aSet({ ...own, id: clientWorkoutSetId(sessionId, exerciseId, setIndex), setIndex });
    names.set(set.id, `mark${names.size}`);
    const execution = anExecution({ ...own, id: clientExecutionId(sessionId, exerciseId) });
    await writeClientMarkChange(markChange(rows, set, execution), coach.id, member);
    typed.add(set.id);
    exerciseOfMark.set(set.id, `${sessionId} ${exerciseId}`);
    // What the coach does then is his first edit since the mark has arrived.
    const isKnown = place.running.state().sessions.some(({ id }) => id === sessionId);
    // The place may not have the session, since its state can be older than the server's; then
    // nothing is corrected.
    if (isFollowed && isKnown) {
      lines.set(place.user.accessToken, Infinity);
      await look(place.running, sessionId);
      lines.set(place.user.accessToken, -1);
      const seen = place.running.state().workoutSets.find(({ id }) => id === set.id);
      if (seen) correct(place, seen);
    }
    return `${isFollowed ? 'corrects at once what' : 'waits while'} the client marks: ${nameOf(set.id)} in ${nameOf(sessionId)}`;
  }

  function correct(place: Place, { recordedBy, ...set }: WorkoutSet): void {
    note(place, set.sessionId);
    // The step serves as weight, so corrections made in different steps can be told apart and the
    // last one is the expected one. `recordedBy` is left out of what is passed on.
    place.running.updateWorkoutSet({ ...set, weight: step });
    corrected.set(set.id, step);
  }

  function dropped(sets: readonly WorkoutSet[]): void {
    for (const { id } of sets) {
      typed.delete(id);
      corrected.delete(id);
    }
  }

  async function handleMark(place: Place, deed: number): Promise<string> {
    const { running, user } = place;
    const set = oneOf(running.state().workoutSets);
    if (!set) return 'finds no set';
    if (deed < 130) {
      correct(place, set);
      return `corrects ${nameOf(set.id)}`;
    }
    note(place, set.sessionId);
    // Has to come before the deletion, because the rows of the set are looked up in the current
    // state.
    dropped(rowsOfSet(running.state().workoutSets, set));
    lines.set(user.accessToken, Infinity);
    await running.deleteWorkoutSet(set.id);
    lines.set(user.accessToken, -1);
    const { recordedBy, ...own } = set;
    // The same set with its index, but a new id and weight. The deletion of the old one must not
    // take the new one with it.
    const again = { ...own, id: createId('ws'), weight: step };
    names.set(again.id, `set${names.size}`);
    running.addWorkoutSet(again);
    typed.add(again.id);
    return `deletes ${nameOf(set.id)} and marks it again as ${nameOf(again.id)}`;
  }

  async function newPlace(name: string, own: Device, user: TestUser): Promise<Place> {
    const place = { name, device: own, user, running: await launch(own), readAt: 0, open: new Map() };
    lines.set(user.accessToken, -1);
    return place;
  }
  // A sign-in of its own gives the laptop another token, without which both devices would share
  // one count in `lines`.
  const laptopUser = await app.backend().signIn(coach.email, coach.password);
  const places = [await newPlace('phone', device, coach), await newPlace('laptop', newDevice(laptopUser), laptopUser)];

  for (step = 1; step <= STEPS; step++) {
    const place = oneOf(places);
    if (place) log.push(`${step} ${place.name} ${await act(place)}`);
    // The versions of a document are numbered by the millisecond, and a busy moment runs ahead of the clock.
    await new Promise((resolve) => setTimeout(resolve, 20));
  }
  // Each place saves and reads twice. After the first round the phone hasn't yet seen what the
  // laptop saved after it; the second round closes that gap.
  for (const place of [...places, ...places]) {
    await save(place);
    await openApp(place, true);
  }

  const end = places[0]?.running.state() ?? books;
  // A set whose exercise isn't in the session is not visible to anyone, so it counts as lost even
  // if its row still exists.
  const shownSets = end.workoutSets.filter((set) =>
    executionsOfSession(end.exerciseExecutions, set.sessionId).some(({ exerciseId }) => exerciseId === set.exerciseId),
  );
  const found = new Set([...end.sessions, ...shownSets].map(({ id }) => id));
  const isLost = (id: string) => !found.has(id) && !takenOut.has(exerciseOfMark.get(id) ?? '');
  const faults = [...typed].filter(isLost).map((id) => `${nameOf(id)} is lost`);
  for (const [id, { place, clientId, knownUntil }] of deleted) {
    // If the phone read in step 10 and then deleted, a comment that the laptop saved in step 11
    // may bring the session back. If the laptop's last deed there was saved in step 9, the return
    // is a fault.
    const others = [id, clientId].flatMap((it) => deeds.get(it) ?? []).filter((deed) => deed.place !== place);
    if (found.has(id) && others.every(({ savedAt }) => savedAt <= knownUntil)) faults.push(`${nameOf(id)} came back`);
  }
  for (const [id, decision] of decided) {
    const outcome = places[0] ? shown(places[0], id) : null;
    // Sessions that are gone on either side are skipped, as losses and returns have been judged
    // above.
    if (decision && outcome && !sameValue(decision, outcome))
      faults.push(`${nameOf(id)}: ${JSON.stringify(outcome)} and not ${JSON.stringify(decision)}`);
  }
  const charged = sumOf(end.sessions, ({ id }) => sessionDeductedUnits(end.contractEvents, id));
  const [stored] = await app.backend().sql('select * from active_contracts where id = $1', [toDbId(contract.id)]);
  // The balance on the server has to agree with the events: with 3 charged, 497 must be left. A
  // missing row gives NaN and is reported too.
  if (Number(stored?.['sessions_left']) !== PACKAGE_SIZE - charged)
    faults.push(`${String(stored?.['sessions_left'])} left, with ${charged} charged`);
  const weights = (rows: WorkoutRows, { id }: Session) => {
    const shown = setsOfSession(rows.workoutSets, id).filter((set) =>
      executionsOfSession(rows.exerciseExecutions, id).some(({ exerciseId }) => exerciseId === set.exerciseId),
    );
    return shown.map(({ exerciseId, setIndex, weight }) => `${exerciseId} ${setIndex}: ${weight}`).sort();
  };
  // A set that is missing is no fault here, only one that shows another weight than the last
  // correction.
  for (const [id, weight] of corrected) {
    const set = end.workoutSets.find((it) => it.id === id);
    if (set && set.weight !== weight) faults.push(`${nameOf(id)} weighs ${set.weight} and not ${weight}`);
  }
  for (const session of end.sessions) {
    const views = places.map(({ running }) => running.state() as WorkoutRows);
    // For the member's sessions his own view is loaded with his own sign-in, so three views have
    // to agree instead of two.
    if (session.clientId === memberId) views.push(await loadSessionMarks(session.id, member));
    const [first, ...others] = views.map((rows) => weights(rows, session));
    if (!others.every((other) => sameValue(first, other)))
      faults.push(`${nameOf(session.id)} is shown in several ways: ${JSON.stringify([first, ...others])}`);
  }
  // The log is the message of a failure, so the steps that led to the faults can be read beside
  // them.
  expect(faults, log.join('\n')).toEqual([]);
});
