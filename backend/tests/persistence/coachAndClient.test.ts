/** What one side writes outside the save, as the other side reads it. */

import { expect, test } from 'vitest';
import { DAY_MS } from '@/core/dates/localDate';
import { createId } from '@/core/ids/createId';
import { fromDbId } from '@/core/ids/dbIds';
import { clientExecutionId, clientWorkoutSetId } from '@/core/ids/derivedIds';
import { insertRows } from '@/core/rest/writeRows';
import { BUILTIN_EXERCISES } from '@/model/exercises/builtinExercises';
import { aMeasurement, aMessage, anAnalysis, anExecution, aSet } from '@/model/testing/samples';
import {
  deleteBodyCompositionAnalysisRow,
  deleteBodyMeasurementRow,
  insertClientBodyCompositionAnalysis,
  insertClientBodyMeasurement,
} from '@/persistence/client/myBodyData';
import { listMyPolicyOverride, loadMyClientCard, rpcSetMyCard, rpcSetMyHealthNotes } from '@/persistence/client/myCard';
import {
  deleteClientWorkoutRow,
  listClientWorkouts,
  readClientWorkoutNews,
  replaceClientWorkoutRow,
  saveClientWorkoutMarks,
  startClientWorkoutRow,
  upsertClientWorkoutRow,
} from '@/persistence/client/myOwnWorkouts';
import { listMyPastHistory, rpcCopyPastHistory } from '@/persistence/client/myPastHistory';
import { rpcAnswerPoll } from '@/persistence/client/myPolls';
import {
  listMyClientExerciseOrders,
  listMyExerciseExecutions,
  listMyExerciseSetups,
  listMySessionExerciseOrders,
  listMySessions,
  listMyWorkoutSets,
  rpcSetMyExerciseSetup,
} from '@/persistence/client/myTraining';
import {
  listBodyCompositionAnalyses,
  listBodyMeasurements,
  removeClientBodyCompositionAnalysis,
  removeClientBodyMeasurement,
  setBodyCompositionAnalysesSeenAt,
  setBodyMeasurementsSeenAt,
  updateClientBodyCompositionAnalysis,
  updateClientBodyMeasurement,
} from '@/persistence/coach/bodyCalls';
import {
  clearClientJoinedMark,
  clearHealthNotesChangedMark,
  loadClientUserIds,
  rpcMergeClients,
  saveClientHealthNotes,
} from '@/persistence/coach/cardCalls';
import { deleteWorkoutSetRow, listClientFacts } from '@/persistence/coach/clientFactCalls';
import { createClientWorkoutsGroup } from '@/persistence/coach/clientWorkoutCalls';
import { listExerciseSetups } from '@/persistence/coach/documentLoaders';
import {
  deleteBodyCompositionGoalRow,
  deleteExerciseGoalRow,
  listBodyCompositionGoals,
  listExerciseGoals,
  upsertBodyCompositionGoalRow,
  upsertExerciseGoalRow,
} from '@/persistence/coach/goalCalls';
import {
  insertAnnouncements,
  insertClientPolls,
  insertWorkoutMessage,
  listClientAnnouncements,
  listClientPolls,
  listCoachPolls,
  listSessionWorkoutMessages,
  setWorkoutMessagesReadAt,
} from '@/persistence/coach/messageCalls';
import { createClientsRepository } from '@/persistence/coach/tableRepositories';
import { toClientPolicyOverrideRow } from '@/persistence/rows/regulationRows';
import { toSessionExerciseOrderRow } from '@/persistence/rows/sessionRows';
import { toExerciseExecutionRow, toWorkoutSetRow } from '@/persistence/rows/workoutRows';
import { application as linking, newCard, newCoach, newInvite, newSession } from '../support/people';
import { call } from '../support/steps';
import { AT, answerLost, authOf, disturb, neverSent, setUpApplication } from './application';

const application = setUpApplication();
/**
 * The tests write rows for this exercise without adding the exercise itself first.
 */
const exerciseId = 'bi-stair-climber';

test('a mark is cleared by the very instant that was read, and one set later stays', async () => {
  const { coach, client, clientId } = await application.people();
  // Reads the card afresh at each call, as the coach sees it.
  const card = () => createClientsRepository(authOf(coach), coach.id).getById(clientId);
  await rpcSetMyHealthNotes('Колено', '', client);
  const seen = await card();
  await rpcSetMyHealthNotes('Колено и спина', 'Колено', client);
  // The instant read belongs to the first change, while the second has set a newer one. The mark
  // therefore stays, and the coach still learns of the text that he has not seen. The joined mark
  // has not changed in between, so its instant still fits and it goes.
  await clearHealthNotesChangedMark(clientId, String(seen?.healthNotesClientChangedAt), coach);
  await clearClientJoinedMark(clientId, String(seen?.clientJoinedAt), coach);
  const later = await card();
  expect(later).not.toHaveProperty('clientJoinedAt');
  expect(later).toHaveProperty('healthNotesClientChangedAt');

  // With the instant of the latest change the same call does clear the mark.
  await clearHealthNotesChangedMark(clientId, String(later?.healthNotesClientChangedAt), coach);
  expect(await card()).not.toHaveProperty('healthNotesClientChangedAt');

  // Each began with the text before the other's: neither erases what he has not read.
  await saveClientHealthNotes(clientId, 'Спина', 'Колено и спина', coach);
  // The second text in each call is the one that the writer started from. Both still hold 'Колено
  // и спина' while 'Спина' is stored by now, so both are refused, and the error carries the
  // current text for them to read.
  const unread = { current: 'Спина' };
  await expect(rpcSetMyHealthNotes('Колено', 'Колено и спина', client)).rejects.toMatchObject(unread);
  await expect(saveClientHealthNotes(clientId, 'Колено', 'Колено и спина', coach)).rejects.toMatchObject(unread);
  // With null in both places the save goes through although 'Спина' is stored, and the card is
  // left without notes.
  await saveClientHealthNotes(clientId, null, null, coach);
  expect(await card()).not.toHaveProperty('healthNotes');
});

test('an old card that the coach saves does not freeze what the client has entered since', async () => {
  const { coach, client, clientId } = await application.people({ phone: '', gender: null });
  const cards = createClientsRepository(authOf(coach), coach.id);
  await rpcSetMyCard({ phone: '+7 111', gender: 'male', birthDate: '1990-02-03' }, client);
  // Read between the two entries of the client, so this copy still holds the first phone, gender
  // and birth date when the coach saves it.
  const old = await cards.getById(clientId);
  await rpcSetMyCard({ phone: '+7 222', gender: 'female', birthDate: '1991-02-03' }, client);
  // The whole old card is sent although only the tags are new. The values that the coach did not
  // touch must not travel back over the client's later ones; if they did, '+7 111' would return.
  if (old) await cards.update({ ...old, tags: ['утро'] });
  const entered = { phone: '+7 222', gender: 'female', birthDate: '1991-02-03' };
  expect(await cards.getById(clientId)).toMatchObject({ ...entered, tags: ['утро'] });
});

test("the client's card has his own entries and the coach's switches, but not the coach's labels", async () => {
  const { coach, client, clientId } = await application.people({ goal: 'тайна', tags: ['vip'], sessions_left: 3 });
  const switches = createClientWorkoutsGroup(authOf(coach));
  // Each switch is given a value here and expected again on both sides, since the same object is
  // spread into the card below.
  const on = {
    selfWorkouts: true,
    clientEditSets: true,
    clientEditExercises: true,
    telegramReminder: true,
    telegramReminderTime: '09:00',
    telegramBlockNoticeOff: true,
    shopEnabled: true,
    shopHiddenVariantIds: [createId('sv')],
  } as const;
  await switches.setSwitches(clientId, on);
  await rpcSetMyCard({ phone: '+79160000000', birthDate: '1990-02-03' }, client);
  // Only the gender is sent. The phone and birth date of the call before must survive, so a field
  // left out means no change, not an empty value.
  await rpcSetMyCard({ gender: 'female' }, client);

  // What both sides have to agree on: the client's entries, the sessions left and the switches.
  const card = {
    id: clientId,
    phone: '+79160000000',
    gender: 'female',
    birthDate: '1990-02-03',
    sessionsLeft: 3,
    ...on,
  };
  expect(await createClientsRepository(authOf(coach), coach.id).list()).toMatchObject([card]);
  // The goal 'тайна' and the tag 'vip' exist on the coach's side but are blank here, so the
  // client's app is not told about them.
  expect(await loadMyClientCard(client)).toMatchObject([{ ...card, name: '', goal: '', tags: [] }]);
  disturb(/my_card_self/, neverSent);
  // A failed read must throw; an empty list would look as if the client had no card.
  await expect(loadMyClientCard(client)).rejects.toThrow();
});

test("the client reads his workout without the coach's remarks, and the coach follows the client's marks", async () => {
  const { coach, client, clientId } = await application.people({ client_edit_exercises: true });
  const sessionId = fromDbId('se', await newSession(coach, client.card, { comment: 'тайна', duration_hours: 1.5 }));
  // The coach's rows and the client's rows share this session and this exercise, so only their ids
  // and recordedBy keep them apart.
  const at = { sessionId, exerciseId };
  // The samples are kept without the remarks. The remarks are added only to the rows that are
  // stored, so the samples serve as the expected result for the client.
  const planned = anExecution({ id: createId('ee'), ...at });
  const lifted = aSet({ id: createId('ws'), ...at, completedAt: AT });
  await insertRows(
    'exercise_executions',
    [toExerciseExecutionRow({ ...planned, note: 'тайна', skippedReason: 'боль' }, coach.id)],
    coach,
  );
  await insertRows(
    'workout_sets',
    [toWorkoutSetRow({ ...lifted, note: 'тайна', techniqueStatus: 'issue' }, coach.id)],
    coach,
  );
  await insertRows('session_exercise_orders', [toSessionExerciseOrderRow(sessionId, ['a'], coach.id)], coach);
  expect(await listMySessions(client)).toMatchObject([{ id: sessionId, clientId, comment: '', durationHours: 1.5 }]);
  // The strict comparison fails even for a key that is present but undefined, so note,
  // skippedReason and techniqueStatus must not arrive in any form.
  expect([await listMyExerciseExecutions(client), await listMyWorkoutSets(client, sessionId)]).toStrictEqual([
    [planned],
    [lifted],
  ]);
  // The session id is an optional filter: without it, as above, rows of all his sessions come, and
  // with the id of another session none do.
  expect([
    await listMyExerciseExecutions(client, createId('se')),
    await listMyWorkoutSets(client, createId('se')),
  ]).toEqual([[], []]);
  // The coach's order and the client's own order are read separately; an order set by the coach
  // must not show up as the client's.
  expect([await listMySessionExerciseOrders(client), await listMyClientExerciseOrders(client)]).toEqual([
    { [sessionId]: ['a'] },
    {},
  ]);

  // A skip recorded by the client has a derived id of its own, so it stands beside the coach's row
  // for the same exercise instead of replacing it.
  const skipped = anExecution({
    id: clientExecutionId(sessionId, exerciseId),
    ...at,
    recordedBy: 'client',
    skippedReason: 'client',
  });
  const marked = aSet({ ...lifted, id: clientWorkoutSetId(sessionId, exerciseId, 0), recordedBy: 'client' });
  // Sent with the client's sign-in, unlike the rows above, so the server has to accept these as
  // his own.
  await insertRows('exercise_executions', [toExerciseExecutionRow(skipped, coach.id)], client);
  await insertRows('workout_sets', [toWorkoutSetRow(marked, coach.id)], client);
  expect(await listMyExerciseExecutions(client, sessionId)).toContainEqual(skipped);
  // The coach's own execution and set lie in the same session but are not among the client's
  // facts: exactly one of each is expected.
  expect(await listClientFacts(coach.id, sessionId, coach)).toEqual({
    workoutSets: [marked],
    exerciseExecutions: [skipped],
  });
  await deleteWorkoutSetRow(marked.id, coach);
  // The coach may remove a set that the client has marked, and his own set for the same exercise
  // stays.
  expect(await listMyWorkoutSets(client)).toEqual([lifted]);
});

test('setups, goals and the personal rules are the same for both', async () => {
  const { coach, client, clientId } = await application.people();
  await rpcSetMyExerciseSetup(exerciseId, 'сиденье 5', client);
  // Both sides are compared with each other first. The next line then makes sure that they do not
  // agree merely by both being empty.
  expect(await listMyExerciseSetups(clientId, client)).toEqual(await listExerciseSetups(coach.id, coach));
  expect(await listMyExerciseSetups(clientId, client)).toMatchObject([{ exerciseId, setup: 'сиденье 5' }]);

  // Kept without the reason, which is added only to the stored row. The strict comparison then
  // proves that the client gets the rule but not the reason for it.
  const override = { clientId, overriddenAt: AT, cancellationWindowHours: 6 };
  await insertRows(
    'client_policy_overrides',
    [toClientPolicyOverrideRow({ ...override, reason: 'тайна' }, coach.id)],
    coach,
  );
  expect(await listMyPolicyOverride(client)).toStrictEqual([override]);

  const body = { clientId, metric: 'fatPercent', value: 18, updatedAt: AT } as const;
  const lift = { clientId, exerciseId, metric: 'weight', value: 100, updatedAt: AT } as const;
  // Reads one kind of goal as the client and the other as the coach, while the writes below come
  // from both, so each check crosses from one side to the other.
  const goals = async () => [
    ...(await listBodyCompositionGoals(coach.id, client)),
    ...(await listExerciseGoals(coach.id, coach)),
  ];
  await upsertBodyCompositionGoalRow(body, coach.id, coach);
  await upsertExerciseGoalRow(lift, coach.id, coach);
  // The client's goal takes the place of the coach's although the metric differs: there is one
  // goal for a client and an exercise, not one for each metric.
  await upsertExerciseGoalRow({ ...lift, metric: 'reps' }, coach.id, client);
  expect(await goals()).toEqual([body, { ...lift, metric: 'reps' }]);
  await deleteBodyCompositionGoalRow(body, client);
  // The goal passed in says 'weight' while the stored one says 'reps'. It has to go all the same,
  // because the metric does not identify it.
  await deleteExerciseGoalRow(lift, coach);
  expect(await goals()).toEqual([]);
});

test('an own workout keeps its times through an edit, and nobody corrects a version that is gone', async () => {
  const { coach, client, clientId } = await application.people({ self_workouts: true });
  const group = createClientWorkoutsGroup(authOf(coach));
  // Zero repetitions together with cardio data must come back as they are; a zero that got lost on
  // the way would fail the comparison with the stored workout.
  const sets = [{ reps: 0, done: true, effort: 3, weight: 5, cardio: { level: 4 } }] as const;
  const workout = {
    id: createId('cw'),
    clientId,
    date: '2026-03-05',
    exercises: [{ id: 'cwe-1', exerciseId, name: 'Лестница', sets }],
  };
  await upsertClientWorkoutRow({ ...workout, startedAt: AT }, coach.id, client);
  // Sent without startedAt, as by an editor that does not know of the start. The stored start must
  // survive, which the comparison with AT below checks.
  const { updatedAt } = await upsertClientWorkoutRow(workout, coach.id, client);
  expect(await listClientWorkouts(client)).toMatchObject([{ updatedAt }]);
  // This copy has no updatedAt, so it names no version that could be out of date, and the coach's
  // save is accepted.
  await group.saveByCoach({ ...workout, date: '2026-03-06' });

  const stored = await listClientWorkouts(client);
  expect(stored).toMatchObject([{ ...workout, date: '2026-03-06', startedAt: AT }]);
  // The coach finds the same workout by client and by date. Both ends of the range count, since a
  // range of one day finds it.
  expect([await group.listForClient(clientId), await group.listForDates('2026-03-06', '2026-03-06')]).toEqual([
    stored,
    stored,
  ]);
  // The workout has left its old date, so a range that ends on the day before must not find it.
  expect(await group.listForDates('2026-03-01', '2026-03-05')).toEqual([]);

  // The stored copy carries its version in updatedAt. From here on the saves are measured against
  // it, and the first correction below makes it outdated.
  const [opened = workout] = stored;
  const corrected = await group.saveByCoach({ ...opened, date: '2026-03-07' });
  // Sent once more, as after a lost answer, it counts as saved.
  expect(await group.saveByCoach({ ...opened, date: '2026-03-07' })).toEqual(corrected);
  // Based on the same outdated version as the repetition above but with different content, so it
  // cannot be taken for a repeated save. Coach and client are both refused and get the stored
  // version with the error.
  const late = { ...opened, exercises: [] };
  await expect(group.saveByCoach(late)).rejects.toMatchObject({ stored: corrected });
  await expect(replaceClientWorkoutRow(late, coach.id, client)).rejects.toMatchObject({ stored: corrected });
  // Neither refused write may have left a trace.
  expect(await listClientWorkouts(client)).toEqual([corrected]);

  await deleteClientWorkoutRow(workout.id, client);
  // Even without a version, a correction by the coach must not bring back a workout that the
  // client has deleted.
  await expect(group.saveByCoach(workout)).rejects.toMatchObject({ noRows: true });
});

test('a start and marks count from the first device, and never go over a version that they do not know', async () => {
  const { coach, client, clientId } = await application.people({ self_workouts: true });
  const planned = { id: createId('cw'), clientId, date: '2026-03-05', exercises: [] };
  const created = await upsertClientWorkoutRow(planned, coach.id, client);
  const started = await startClientWorkoutRow(planned, AT, client);
  // The second start gives a later time and yet gets the first one's result: the time already
  // stored wins, and the caller learns of it.
  expect(await startClientWorkoutRow(planned, '2026-03-05T12:00:00Z', client)).toEqual(started);

  // This copy has the version from before the start, so its marks would be written without
  // knowledge of the start. They are refused, and the error shows the started workout.
  const late = { ...planned, updatedAt: created.updatedAt ?? '' };
  await expect(saveClientWorkoutMarks(late, coach.id, client)).rejects.toMatchObject({ stored: started });
  expect(await readClientWorkoutNews(late, client)).toEqual(started);
  // When there is no news, the very object passed in comes back, which toBe checks by identity. A
  // caller can therefore tell by comparison whether anything has changed.
  expect(await readClientWorkoutNews(started, client)).toBe(started);

  // Built on the current version, the marks are accepted and the start is kept. Only some text is
  // asked for as completedAt, not the exact value that was sent.
  const marked = await saveClientWorkoutMarks({ ...started, completedAt: AT }, coach.id, client);
  expect(marked).toMatchObject({ completedAt: expect.any(String), startedAt: started.startedAt });
  await deleteClientWorkoutRow(planned.id, client);
  // Three outcomes are told apart: a newer version, the same object, and null for a workout that
  // is gone.
  expect(await readClientWorkoutNews(marked, client)).toBeNull();
  // A start alone holds nothing worth keeping, so it does not bring a deleted workout back.
  await expect(startClientWorkoutRow(planned, AT, client)).rejects.toMatchObject({ noRows: true });
  // Typed work beats a deletion.
  await saveClientWorkoutMarks(marked, coach.id, client);
  expect(await listClientWorkouts(client)).toMatchObject([{ id: planned.id }]);
});

test("body data that the client added is seen once, corrected and removed by the coach, and stays the client's", async () => {
  const { coach, client, clientId } = await application.people();
  // The fields that make a record the client's own. The corrections by the coach further down do
  // not pass them, and they must still be there afterwards.
  const own = { clientId, createdAt: AT, addedBy: 'client' } as const;
  const [analysis, measurement] = [
    anAnalysis({ id: createId('bca'), ...own }),
    aMeasurement({ id: createId('bm'), ...own }),
  ];
  const stored = async () => [
    ...(await listBodyCompositionAnalyses(coach.id, client)),
    ...(await listBodyMeasurements(coach.id, client)),
  ];
  // Called twice with the same ids, which works the second time only if the removal by the coach
  // has really freed them.
  const insert = () =>
    Promise.all([
      insertClientBodyCompositionAnalysis(analysis, coach.id, client),
      insertClientBodyMeasurement(measurement, coach.id, client),
    ]);
  // The sample is not marked as added by the client, so it is turned down with an explanation.
  await expect(insertClientBodyMeasurement(aMeasurement(), coach.id, client)).rejects.toThrow(
    'Клиент добавляет только свои замеры: addedBy должен быть «client»',
  );
  await insert();
  // Marked as seen twice with different times. The first must stay, so the records below are
  // expected with AT and not with the later day.
  for (const seenAt of [AT, '2026-03-02T09:00:00Z']) {
    await setBodyCompositionAnalysesSeenAt([analysis.id], seenAt, coach);
    await setBodyMeasurementsSeenAt([measurement.id], seenAt, coach);
  }
  // Only the id and the weight are chosen here; the rest is the plain sample. The expected record
  // is the client's original with the new weight.
  await updateClientBodyCompositionAnalysis(anAnalysis({ id: analysis.id, weightKg: 70 }), coach);
  await updateClientBodyMeasurement(aMeasurement({ id: measurement.id, weightKg: 70 }), coach);
  expect(await stored()).toEqual(
    [analysis, measurement].map((record) => ({ ...record, weightKg: 70, coachSeenAt: AT })),
  );

  // First the coach removes both records, then, after they have been added again, the client does.
  // Either side alone must be able to do it.
  await Promise.all([
    removeClientBodyCompositionAnalysis(analysis.id, coach),
    removeClientBodyMeasurement(measurement.id, coach),
  ]);
  await insert();
  await Promise.all([
    deleteBodyCompositionAnalysisRow(analysis.id, client),
    deleteBodyMeasurementRow(measurement.id, client),
  ]);
  expect(await stored()).toEqual([]);
  // Correcting a record that is gone is an error, not a silent success that would make the coach
  // believe it saved.
  await expect(updateClientBodyMeasurement(measurement, coach)).rejects.toMatchObject({ noRows: true });
});

test('messages, announcements and polls reach the client, each once', async () => {
  const { coach, client, clientId } = await application.people();
  const sessionId = fromDbId('se', await newSession(coach, client.card));
  const message = aMessage({ id: createId('wm'), clientId, sessionId, author: 'client', createdAt: AT });
  // Told of a failure, he would send it twice.
  disturb(/^POST .*workout_messages/, answerLost);
  await insertWorkoutMessage(message, coach.id, client);
  await setWorkoutMessagesReadAt([message.id], AT, coach);
  // A second reading does not move the time: the first one, AT, is expected below.
  await setWorkoutMessagesReadAt([message.id], '2026-03-02T09:00:00Z', coach);
  expect(await listSessionWorkoutMessages(sessionId, client)).toEqual([{ ...message, readAt: AT }]);

  // The announcement is stored but its answer is lost, and the next read fails too, so the first
  // call may be unable to tell whether it succeeded.
  disturb(/^POST .*client_announcements/, answerLost);
  disturb(/^GET .*client_announcements/, neverSent);
  const announce = () => insertAnnouncements(coach.id, [clientId], 'Зал закрыт', null, coach);
  // A failed call is simply made again with the same text. The single announcement expected next
  // shows that the repetition was recognised although the caller passes no id.
  await announce().catch(announce);
  expect(await listClientAnnouncements(clientId, client)).toMatchObject([{ clientId, body: 'Зал закрыт' }]);

  const poll = { question: 'Когда?', options: ['Утром', 'Вечером'], allowOwn: true };
  // One answer picks an option and the other is in the client's own words. The option has index 0,
  // so a check that takes zero for no answer would fail here.
  for (const answer of [{ choice: 0 }, { ownText: 'Днём' }]) {
    await insertClientPolls(coach.id, [clientId], poll, coach);
    // The newest poll comes first. In the second round the one already answered is still stored,
    // so the order matters.
    const [asked] = await listClientPolls(clientId, client);
    const answeredAt = await rpcAnswerPoll(String(asked?.id), answer, client);
    // Both kinds of answer start as null and the given one is spread over them, so the first round
    // expects choice 0 with no text, and the second the text with no choice.
    expect((await listCoachPolls(coach.id, coach))[0]).toMatchObject({
      ...poll,
      choice: null,
      ownText: null,
      ...answer,
      answeredAt,
    });
  }
  // The third argument stands in for the present. Seen 31 days from now, both answered polls have
  // dropped off the coach's list.
  expect(await listCoachPolls(coach.id, coach, new Date(Date.now() + 31 * DAY_MS))).toEqual([]);
});

test('the account follows a merged card, and the history follows a client to his next coach', async () => {
  const { coach, client, clientId } = await application.people();
  // Put on the card that is about to be merged away, so finding it again at the end shows that the
  // merge carried it over.
  await newSession(coach, client.card, { date: '2026-03-05', status: 'done', comment: 'тайна' });
  const keptId = fromDbId('c', (await newCard(coach)).client_id);
  await rpcMergeClients(keptId, clientId, coach);
  // One entry only: the account now belongs to the kept card, and the merged one no longer has an
  // account.
  expect([...(await loadClientUserIds(authOf(coach), coach.id))]).toEqual([[keptId, client.id]]);

  // The client accepts an invitation from a second coach, and his time with the first becomes past
  // history.
  await call(client, 'switch_coach', linking(await newInvite(await newCoach(application.backend()))));
  const [past] = await listMyPastHistory(client);
  // The history names the kept card, though the session was written for the other. The remark
  // 'тайна' stays hidden from the client here too, and historyCopiedAt is null until he copies it.
  expect(past).toMatchObject({
    coachUserId: coach.id,
    coachName: 'Тренер',
    clientId: keptId,
    reason: 'switched',
    historyCopiedAt: null,
    sessions: [{ comment: '', status: 'done' }],
    exercises: BUILTIN_EXERCISES,
  });
  expect(await rpcCopyPastHistory(null, client)).toBe(1);
  // After copying, the session is among his current ones and is marked as coming from the past
  // coach, so it can be told from sessions with the new one.
  expect(await listMySessions(client)).toMatchObject([{ date: '2026-03-05', fromPastCoach: true }]);
});
