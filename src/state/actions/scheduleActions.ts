/*
 * Turns the coach's calendar edits into dispatched actions. Ids, times and derived records are
 * worked out here first, so each payload carries finished values. Saving an event, adding leave
 * and setting a working day read the current state beforehand; the removals pass on just an id.
 */
import { nowInstant } from '@/core/dates/instant';
import { todayLocalDate } from '@/core/dates/localDate';
import { createId } from '@/core/ids/createId';
import { leaveExtensionEvents } from '@/model/money/packages/leaveExtensions';
import type { CoachEvent } from '@/model/records/schedule';
import type { LocalDate } from '@/model/records/values';
import type { WorkingDay } from '@/model/schedule/hours/workingDay';
import { rulesFromWorkingDay } from '@/model/schedule/hours/workingDay';
import { findById } from '@/model/slices/listEdits';
import { type ActionContext, type Draft, stampNow } from './actionContext';

export function scheduleActions({ dispatch, getState, dataStore }: ActionContext) {
  return {
    addCoachLeavePeriod(startDate: LocalDate, endDate: LocalDate, reason: string): void {
      const state = getState();
      const stamp = stampNow();
      const period = { id: createId('cl'), startDate, endDate, reason, createdAt: stamp.now };
      // The period is not in the store until the dispatch below, so the extensions are computed
      // against a copy of the state that already has it.
      const books = { ...state, coachLeavePeriods: [...state.coachLeavePeriods, period] };
      const extensions = leaveExtensionEvents(state.activeContracts, books, todayLocalDate(), stamp);
      dispatch({ type: 'ADD_COACH_LEAVE_PERIOD', payload: { period, extensions } });
    },

    removeCoachLeavePeriod: (id: string) => dispatch({ type: 'REMOVE_COACH_LEAVE_PERIOD', payload: { id } }),

    saveCoachEvent(event: Draft<CoachEvent>): void {
      const stored = event.id ? findById(getState().coachEvents, event.id) : undefined;
      // An edit keeps the stored id and creation time, whatever the draft says. A draft whose id
      // is not found is saved as new, under a fresh id.
      const { id, createdAt } = stored ?? { id: createId('cev'), createdAt: nowInstant() };
      dispatch({ type: 'SAVE_COACH_EVENT', payload: { ...event, id, createdAt } });
    },

    removeCoachEvent: (id: string) => dispatch({ type: 'REMOVE_COACH_EVENT', payload: { id } }),

    /** Weekday 0 is Sunday; null makes it a day off. */
    setWorkingDay(weekday: number, day: WorkingDay | null): void {
      // The id maker is passed as a function, so each call yields another id.
      const rules = rulesFromWorkingDay(getState().availabilityRules, weekday, day, () => createId('av'), nowInstant());
      dispatch({ type: 'REPLACE_DAY_AVAILABILITY', payload: { weekday, rules } });
    },

    partner: dataStore.partner,
  };
}
