/** The steps of a save. Their order is binding: a row is written after what it names, and deleted before it. */
import { isCloudId } from '@/core/ids/dbIds';
import { restoreClientRows } from './clientTables';
import type { CloudTable } from './cloudTable';
import { TABLES } from './cloudTables';
import { describeRecords } from './describeRecords';
import { deleteCardsUnlessWorkedOn, deleteSessionsUnlessWorkedOn, deleteUnlessNeeded } from './guardedDeletions';
import { upsertSessions } from './lateSessions';
import { upsertRewardGrants } from './rewardUses';
import { InvalidCloudIdError, type InvalidIds, runSaveStep, SaveStepError } from './saveErrors';
import type { SaveRun } from './saveRun';
import { deletePending, pendingWrites, upsertClientsBeforeGoals, upsertPending } from './tableWrites';
import { settleWaitingDeletions } from './waitingDeletions';
import { replaceWorkingHours } from './workingHours';

/** What a data store adds to the steps. */
interface SaveHooks {
  /** Around all steps, as long as the line holds. */
  begin(run: SaveRun): Promise<void>;
  /**
   * Runs after the last step, even if rows were refused. An error thrown by a step skips it.
   */
  end(run: SaveRun): Promise<void>;
  syncRegulationVersions(run: SaveRun): Promise<void>;
  /**
   * Called when the reminders have been sent. Those that were refused are still pending then.
   */
  remindersSent(run: SaveRun): void;
}

type Step = (run: SaveRun, hooks: SaveHooks) => Promise<void>;

/**
 * forEachTable passes no rows, so upsertPending picks the pending writes of the table itself.
 */
const upsert = (...tables: CloudTable[]) => forEachTable(tables, upsertPending);
const restore = (...tables: CloudTable[]) => forEachTable(tables, restoreClientRows);
/**
 * Takes only the rows marked as deleted, which is why the same table can stand in an upsert step
 * and in a remove step.
 */
const remove = (...tables: CloudTable[]) => forEachTable(tables, deletePending);
const removeUnlessNeeded = (...tables: CloudTable[]) => forEachTable(tables, deleteUnlessNeeded);

/**
 * runSavePipeline walks these entries in the order in which they are written, and the keys are the
 * step names in a SaveStepError. Moving an entry changes the order of the writes, and renaming one
 * changes what is reported. `satisfies` checks the steps but keeps the exact keys, so that
 * PREFLIGHT can name only steps that exist.
 */
const STEPS = {
  upsertRegulation: upsert(TABLES.regulation),
  upsertExercises: upsert(TABLES.exercises),
  // Writes that link too, as one column of the card.
  upsertClientsWithoutProgramLink: upsertClientsBeforeGoals,
  upsertClientPolicyOverrides: upsert(TABLES.policyOverrides),
  // Doesn't go through forEachTable, so the hook is called in each save that gets this far,
  // whether or not rows are pending.
  syncClientRegulationVersions: (run, hooks) => hooks.syncRegulationVersions(run),
  upsertCoachLeavePeriods: upsert(TABLES.leavePeriods),
  upsertCoachMonthGoals: upsert(TABLES.monthGoals),
  upsertCoachEvents: upsert(TABLES.coachEvents),
  upsertCoachWorkouts: upsert(TABLES.coachWorkouts, TABLES.coachWorkoutMemory),
  upsertRewardRules: upsert(TABLES.rewardRules),
  upsertAvailabilityRules: replaceWorkingHours,
  upsertBodyCompositionAnalyses: upsert(TABLES.analyses),
  upsertBodyMeasurements: upsert(TABLES.measurements),
  upsertProgramFamily: upsert(TABLES.programs, TABLES.programDays, TABLES.programEntries),
  restoreGoals: upsert(TABLES.bodyGoals, TABLES.exerciseGoals),
  // Only archives the cards that were kept open for their goals.
  linkClientPrograms: upsert(TABLES.clients),
  upsertProgramAssignments: upsert(TABLES.assignments),
  upsertServices: upsert(TABLES.services),
  upsertServiceVariants: upsert(TABLES.serviceVariants),
  upsertActiveContracts: upsert(TABLES.contracts),
  upsertSessions,
  upsertNotes: upsert(TABLES.notes),
  upsertContractEvents: upsert(TABLES.contractEvents),
  // Before the payments, or a client could spend the same money again in between.
  restorePurchases: restore(TABLES.programPurchases, TABLES.packagePurchases),
  upsertPayments: upsert(TABLES.payments),
  upsertRewardGrants,
  restoreRequests: restore(TABLES.paymentClaims, TABLES.bookingRequests, TABLES.friendRequests),
  upsertExerciseExecutions: upsert(TABLES.executions),
  upsertWorkoutSets: upsert(TABLES.sets),
  upsertSessionExerciseOrders: upsert(TABLES.orders),
  upsertSessionExerciseOverrides: upsert(TABLES.overrides),
  // The hook has to wait for the write: if the request fails, the error leaves before the hook is
  // told anything. With no reminders pending it is called all the same.
  async upsertTrainingReminders(run, hooks) {
    await upsertPending(run, TABLES.reminders);
    hooks.remindersSent(run);
  },
  upsertExerciseSetups: upsert(TABLES.setups),
  restoreWorkoutMessages: upsert(TABLES.messages),
  restoreClientMessages: restore(TABLES.clientMessages),
  restoreClientWorkouts: restore(TABLES.clientOwnWorkouts),
  deleteSessionsUnlessWorkedOn,
  deleteCardsUnlessWorkedOn,
  deleteMissingWorkoutSets: remove(TABLES.sets),
  deleteMissingExerciseExecutions: remove(TABLES.executions),
  deleteMissingSessionExerciseOverrides: remove(TABLES.overrides),
  deleteMissingSessionExerciseOrders: remove(TABLES.orders),
  deleteMissingTrainingReminders: remove(TABLES.reminders),
  deleteMissingProgramAssignments: remove(TABLES.assignments),
  deleteMissingActiveContracts: remove(TABLES.contracts),
  deleteMissingRewardGrants: remove(TABLES.rewardGrants),
  deleteMissingRewardRules: remove(TABLES.rewardRules),
  deleteMissingPayments: remove(TABLES.payments),
  deleteMissingClientPolicyOverrides: remove(TABLES.policyOverrides),
  deleteMissingCoachLeavePeriods: remove(TABLES.leavePeriods),
  deleteMissingCoachMonthGoals: remove(TABLES.monthGoals),
  deleteMissingCoachEvents: remove(TABLES.coachEvents),
  deleteMissingCoachWorkouts: remove(TABLES.coachWorkouts),
  deleteMissingBodyCompositionAnalyses: remove(TABLES.analyses),
  deleteMissingBodyMeasurements: remove(TABLES.measurements),
  deleteMissingClients: remove(TABLES.clients),
  deleteMissingSessions: remove(TABLES.sessions),
  deleteMissingPrograms: removeUnlessNeeded(TABLES.programs, TABLES.programDays),
  deleteMissingProgramEntries: remove(TABLES.programEntries),
  deleteMissingExercises: removeUnlessNeeded(TABLES.exercises),
  deleteMissingNotes: remove(TABLES.notes),
  deleteMissingServiceVariants: remove(TABLES.serviceVariants),
  deleteMissingServices: remove(TABLES.services),
} satisfies Record<string, Step>;

/** In the order in which their faults are reported. */
const PREFLIGHT: Partial<Record<keyof typeof STEPS, CloudTable>> = {
  upsertExercises: TABLES.exercises,
  upsertCoachWorkouts: TABLES.coachWorkouts,
  upsertClientsWithoutProgramLink: TABLES.clients,
  upsertProgramFamily: TABLES.programs,
  upsertSessions: TABLES.sessions,
  upsertNotes: TABLES.notes,
  upsertServices: TABLES.services,
  upsertServiceVariants: TABLES.serviceVariants,
  upsertActiveContracts: TABLES.contracts,
  upsertContractEvents: TABLES.contractEvents,
  upsertPayments: TABLES.payments,
  upsertExerciseExecutions: TABLES.executions,
  upsertWorkoutSets: TABLES.sets,
  upsertSessionExerciseOrders: TABLES.orders,
  upsertCoachLeavePeriods: TABLES.leavePeriods,
  upsertCoachEvents: TABLES.coachEvents,
  upsertProgramAssignments: TABLES.assignments,
  upsertAvailabilityRules: TABLES.workingHours,
  upsertBodyCompositionAnalyses: TABLES.analyses,
  upsertBodyMeasurements: TABLES.measurements,
  upsertRewardRules: TABLES.rewardRules,
  upsertRewardGrants: TABLES.rewardGrants,
  upsertSessionExerciseOverrides: TABLES.overrides,
  upsertTrainingReminders: TABLES.reminders,
};

/** A lost connection stops the save where it is. A refused row fails it only after everything else has been sent. */
export async function runSavePipeline(run: SaveRun, hooks: SaveHooks): Promise<void> {
  await upsertPending(run, TABLES.attentionSnooze);

  const invalid = collectInvalidCloudIds(run);
  // Comes before `begin`, so none of the steps has run yet. The error is named after the first
  // faulty step in the order of PREFLIGHT but lists them all: bad ids in exercises and in notes
  // give `upsertExercises`, with both counts in the message.
  if (invalid[0]) throw new SaveStepError(invalid[0].step, new InvalidCloudIdError(invalid));

  await runSaveStep('beginSave', () => hooks.begin(run));
  await runSaveStep('settleWaitingDeletions', () => settleWaitingDeletions(run));
  // Rows can have been refused before the first step, for instance among the snoozes above. No
  // step name fits those, so they are reported as 'unknown'.
  let refusedIn = run.refusals.length > 0 ? 'unknown' : undefined;
  for (const [name, step] of Object.entries<Step>(STEPS)) {
    // Each step is awaited before the next one starts, because later rows name earlier ones. If it
    // throws, the loop ends, and what hasn't been sent stays pending for the next save.
    await runSaveStep(name, () => step(run, hooks));
    // Refused rows don't end the loop. `??=` keeps the first name: if upsertNotes and then
    // upsertPayments have rows refused, upsertNotes is reported.
    if (run.refusals.length > 0) refusedIn ??= name;
  }
  // Comes before the refusals are thrown, so that a save with refused rows is still brought to its
  // end.
  await runSaveStep('endSave', () => hooks.end(run));

  const [first] = run.refusals;
  if (!first || !refusedIn) return;
  // The text describes all refused records, while the cause is the first error alone. Refusals are
  // appended in the order they happen, so that error belongs to the step in `refusedIn`.
  const records = run.refusals.map(({ record }) => record);
  throw new SaveStepError(refusedIn, first.error, await describeRecords(records, run.state));
}

/** A document with ids that the server can't store is not of this account: none of it may be written. */
export function collectInvalidCloudIds(run: Pick<SaveRun, 'pending'>): InvalidIds[] {
  // Looks only at rows to be written, since pendingWrites leaves out the deletions. It reads the
  // pending rows and changes nothing.
  return Object.entries(PREFLIGHT).flatMap(([step, table]) => {
    // A table without `idsOf` gives an empty list. Repeated ids are not merged: one bad id named
    // by three rows counts as three.
    const ids = pendingWrites(run, table).flatMap(({ record }) => table.idsOf?.(record).filter(isNoCloudId) ?? []);
    // A step without faults drops out, so an empty result means that the save may go on, and each
    // entry has a first id to show.
    return ids.length > 0 ? [{ step, ids }] : [];
  });
}

function isNoCloudId(id: unknown): boolean {
  return !isCloudId(id);
}

/**
 * Makes one step out of a write for a single table. The tables take turns in the order given, so
 * programs go before their days, and the days before their entries.
 */
function forEachTable(tables: readonly CloudTable[], write: (run: SaveRun, table: CloudTable) => Promise<void>): Step {
  return async (run) => {
    // The size is read when the table's turn comes, not when STEPS is built, so rows that an
    // earlier step has added or taken off are counted right. A table with nothing but deletions
    // pending still reaches an upsert, which then finds no rows and sends nothing.
    for (const table of tables) if (run.pending.ofTable(table).size > 0) await write(run, table);
  };
}
