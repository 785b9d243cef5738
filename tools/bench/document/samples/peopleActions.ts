/*
 * Builds one sample action for each change to clients, notes, the regulation, messages, body data
 * and the calendar. Existing records are looked up in the stage's state, and the rare ones come
 * ready from the stage. Each sample is meant for that same state and not for the result of the one
 * before, so a note can be toggled in one and deleted in another. An empty list that should have
 * supplied a record stops the building with an error.
 */
import { createId } from '@/core/ids/createId';
import { defaultRegulation } from '@/model/regulation/defaultRegulation';
import { findById } from '@/model/slices/listEdits';
import {
  aBookingRequest,
  aClient,
  aFriendRequest,
  aMeasurement,
  aMessage,
  anAnalysis,
  aSession,
  aWorkingRule,
} from '@/model/testing/samples';
import { found } from '../benchStore';
import { samplesOf } from './samplesOf';
import { polled, type Stage } from './stage';

/** Cards, notes, the regulation, messages, body data, goals and the calendar. */
export function peopleActions(stage: Stage) {
  // `idleClient` is archived and carries the marks of having joined and of changed health notes,
  // so restoring and both acknowledgements have something to do. `live` and `planned` come from a
  // list with one coming session per client, which gives the merge two cards to join.
  const { state, today, now, clientId, idleClient, friend, live, planned, analysis, measurement } = stage;
  const client = found(findById(state.clients, clientId));
  const note = found(state.notes[0]);
  const event = found(state.coachEvents[0]);
  const hours = found(state.availabilityRules[0]);
  // Confirming, declining and countering all use this request, so it has to be one that nobody has
  // answered yet.
  const request = found(state.bookingRequests.find(({ status }) => status === 'pending'));
  const bodyGoal = found(state.bodyCompositionGoals[0]);
  // Serves both as a message written here and as the news in a poll. It isn't in the state in
  // either case, because neither sample sees the other's result.
  const message = aMessage({ sessionId: live.id, clientId, createdAt: now });
  // Marking needs at least one unread message in the document; with an empty list of ids there
  // would be nothing to change.
  const unread = state.workoutMessages.filter(({ readAt }) => !readAt).map(({ id }) => id);
  const decision = { requestId: request.id, resolvedAt: now };

  // Values are chosen to differ from the stage. The client's policy override is put in with 6
  // hours and set to 3 here, and the rewards switch is the opposite of the current one, which
  // gives `true` when there is no regulation. `MERGE_CLIENT_ENTRIES` rewrites the health notes of
  // all cards, so it works on the whole list and not on one client.
  return samplesOf({
    ADD_CLIENT: aClient(),
    UPDATE_CLIENT: { ...client, goal: 'Марафон' },
    SET_CLIENT_HEALTH_NOTES: { clientId, text: 'Плечо' },
    MERGE_CLIENT_ENTRIES: state.clients.map((client) => ({ ...client, healthNotes: 'Колено' })),
    ACKNOWLEDGE_CLIENT_HEALTH_NOTES: { clientId: idleClient.id },
    ACKNOWLEDGE_CLIENT_JOINED: { clientId: idleClient.id },
    SET_CLIENT_SWITCHES: { clientId: idleClient.id, switches: { selfWorkouts: true } },
    ARCHIVE_CLIENT: client,
    RESTORE_CLIENT: idleClient,
    MERGE_CLIENTS: { keepId: clientId, mergeId: planned.clientId },
    REMOVE_CLIENT: client,
    MERGE_FRIEND_REQUESTS: polled(state.friendRequests, aFriendRequest({ id: 'fr2' })),
    ACCEPT_FRIEND_REQUEST: { requestId: friend.id, client: aClient(), resolvedAt: now },
    DECLINE_FRIEND_REQUEST: { requestId: friend.id, resolvedAt: now },

    ADD_NOTE: { ...note, id: createId('n') },
    TOGGLE_NOTE: note,
    DELETE_NOTE: note,
    SNOOZE_ATTENTION_ITEM: { itemId: `debt:${clientId}`, snoozedUntil: now, updatedAt: now },

    CONFIGURE_REGULATION: { workModel: 'both', cancellationWindowHours: 24, configuredAt: now },
    SET_REGULATION: defaultRegulation(),
    UPDATE_REGULATION: { bookingLeadHours: 6 },
    DISMISS_REGULATION_WIZARD: undefined,
    SET_REGULATION_SCOPE_DECISION: { decision: 'all' },
    SET_REWARDS_ENABLED: { enabled: !state.regulation?.rewardsEnabled },
    SET_CLIENT_POLICY_OVERRIDE: { clientId, overriddenAt: now, cancellationWindowHours: 3 },
    REMOVE_CLIENT_POLICY_OVERRIDE: { clientId },

    ADD_WORKOUT_MESSAGE: message,
    MARK_WORKOUT_MESSAGES_READ: { ids: unread, readAt: now },
    MERGE_WORKOUT_MESSAGES: polled(state.workoutMessages, message),

    ADD_BODY_COMPOSITION_ANALYSIS: anAnalysis({ id: createId('bca'), clientId }),
    UPDATE_BODY_COMPOSITION_ANALYSIS: { ...analysis, weightKg: 70 },
    REMOVE_BODY_COMPOSITION_ANALYSIS: analysis,
    MARK_BODY_COMPOSITION_SEEN: { ids: [analysis.id], seenAt: now },
    MERGE_BODY_COMPOSITION_ANALYSES: polled(state.bodyCompositionAnalyses, { ...analysis, id: createId('bca') }),
    ADD_BODY_MEASUREMENT: aMeasurement({ id: createId('bm'), clientId }),
    UPDATE_BODY_MEASUREMENT: { ...measurement, waistCm: 70 },
    REMOVE_BODY_MEASUREMENT: measurement,
    MARK_BODY_MEASUREMENTS_SEEN: { ids: [measurement.id], seenAt: now },
    MERGE_BODY_MEASUREMENTS: polled(state.bodyMeasurements, { ...measurement, id: createId('bm') }),
    SET_BODY_COMPOSITION_GOAL: { ...bodyGoal, value: 19, updatedAt: now },
    REMOVE_BODY_COMPOSITION_GOAL: bodyGoal,
    REPLACE_BODY_COMPOSITION_GOALS: polled(state.bodyCompositionGoals, { ...bodyGoal, clientId: idleClient.id }),

    SAVE_COACH_EVENT: { ...event, title: 'Врач' },
    REMOVE_COACH_EVENT: event,
    ADD_AVAILABILITY_RULE: aWorkingRule(),
    UPDATE_AVAILABILITY_RULE: { ...hours, startTime: '05:00' },
    REPLACE_DAY_AVAILABILITY: { weekday: hours.weekday, rules: [aWorkingRule()] },
    REMOVE_AVAILABILITY_RULE: hours,
    MERGE_BOOKING_REQUESTS: polled(state.bookingRequests, aBookingRequest({ clientId })),
    CONFIRM_BOOKING_REQUEST: { ...decision, session: aSession({ clientId, date: today }) },
    DECLINE_BOOKING_REQUEST: decision,
    COUNTER_BOOKING_REQUEST: { requestId: request.id, counterDate: today, counterTime: '20:00' },
  });
}
