/*
 * Turns an account into a plain object that can be compared with that of another account or
 * device. It reads the state once, asks the actions for the workouts that clients did alone, then
 * builds one entry per client from the balance, the payments and the sessions. Ids serve to join
 * the records but are not put in by this code itself. Names are the keys, so two clients of the
 * same name would leave one entry, that of the later.
 */
import { sumOf } from '@/core/arithmetic';
import { todayLocalDate } from '@/core/dates/localDate';
import { clientBalanceSummary } from '@/model/money/balance/balanceSummary';
import { computeClientFinance } from '@/model/money/balance/clientFinance';
import { uncoveredHeldSessions } from '@/model/money/charges/uncoveredSessions';
import type { AppState } from '@/model/records/appState';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import { sessionsOfClient } from '@/model/sessions/sessionIndex';
import { setRowsOfSession } from '@/model/workouts/workoutIndex';
import type { AppActions } from '@/state/actions/appActions';

/**
 * Keeps name and sets, so that other fields of an exercise cannot make two accounts differ.
 */
const summaryOf = ({ name, sets }: ClientWorkout['exercises'][number]) => ({ name, sets });

/** What every client has paid, owes and done. By name, because in another account every id is new. */
export async function books({ actions, state }: { readonly actions: AppActions; readonly state: () => AppState }) {
  const { clients, sessions, workoutSets, ...money } = state();
  const { activeContracts, contractEvents } = money;
  // Where the action does not exist, the list is empty and each client gets an empty "alone".
  const ownWorkouts = (await actions.loadAllClientWorkouts?.()) ?? [];
  return Object.fromEntries(
    clients.map(({ id, name }) => [
      name,
      {
        ...clientBalanceSummary(id, todayLocalDate(), { ...money, sessions }),
        paid: computeClientFinance(id, activeContracts, money.payments, contractEvents).totalPaid,
        uncharged: uncoveredHeldSessions(id, '', sessions, contractEvents, activeContracts).length,
        held: sessionsOfClient(sessions, id).filter(({ status }) => status === 'done').length,
        sets: sumOf(sessionsOfClient(sessions, id), (session) => setRowsOfSession(workoutSets, session.id).length),
        alone: ownWorkouts.flatMap((one) => (one.clientId === id ? [[one.date, ...one.exercises.map(summaryOf)]] : [])),
      },
    ]),
  );
}
