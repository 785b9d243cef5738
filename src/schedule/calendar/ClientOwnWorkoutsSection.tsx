/*
 * Lists the workouts that clients did by themselves on the selected day, and lets the coach read
 * and correct their reports. A tap on a row opens the report, the report's edit action swaps it
 * for the editor, and a successful save reloads the list and shows the report again with the saved
 * record. The report and the editor keep their own record in state, so they do not depend on the
 * row still being in the list.
 */
import { useState } from 'react';
import { useToday } from '@/core/dates/useClock';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import { findById } from '@/model/slices/listEdits';
import { byId } from '@/model/slices/sliceIndex';
import { clientWorkoutSourceLabel, programDayLabel } from '@/model/workouts/client/clientWorkoutLabels';
import { isClientWorkoutOver } from '@/model/workouts/client/clientWorkoutStatus';
import { clientWorkoutTimes, summarizeClientWorkout } from '@/model/workouts/client/clientWorkoutTexts';
import { useAppActions, useAppSelector } from '@/state/store/storeHooks';
import { Badge } from '@/ui/controls/Badge';
import { ListRow } from '@/ui/controls/ListRow';
import { lazySheet } from '@/ui/dialogs/lazySheet';
import { Modal } from '@/ui/dialogs/Modal';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { ClientOwnWorkoutView } from '@/workouts/own/ClientOwnWorkoutView';
import './ClientOwnWorkoutsSection.css';

/**
 * The editor's module is fetched through a dynamic import, apart from the calendar's own code. It
 * has a named export, which is picked out here.
 */
const ClientReportEditor = lazySheet(async () => (await import('./ClientReportEditor')).ClientReportEditor);

interface ClientOwnWorkoutsSectionProps {
  /** Those of the selected day. */
  readonly workouts: readonly ClientWorkout[];
  /**
   * Called after a successful save only, so that the owner of the list can load it anew.
   */
  readonly onSaved: () => void;
}

export function ClientOwnWorkoutsSection({ workouts, onSaved }: ClientOwnWorkoutsSectionProps) {
  // May be absent. Then the report offers no edit action and the editor is not rendered.
  const { saveClientWorkout } = useAppActions();
  const programs = useAppSelector((state) => state.programs);
  const report = useRecordSheet<ClientWorkout>();
  // The editor is mounted only while this is set, so each opening starts from the record chosen at
  // that moment. A reload of `workouts` does not replace the record under edit.
  const [edited, setEdited] = useState<ClientWorkout | null>(null);
  const today = useToday();

  // The report closes first, so that it does not stay open behind the editor. If the workout has
  // left the list meanwhile, the record from the report is used.
  function edit(workout: ClientWorkout) {
    report.close();
    // The list may have been loaded anew since the report opened, and the server refuses an edit of an older version.
    setEdited(findById(workouts, workout.id) ?? workout);
  }

  const reported = report.record;
  return (
    <>
      {workouts.length > 0 && (
        <section className="card own-activity" aria-label="Самостоятельные тренировки" data-testid="cal2-own-activity">
          <h2 className="own-activity__title">Самостоятельно · {workouts.length}</h2>
          {workouts.map((workout) => (
            <WorkoutRow key={workout.id} workout={workout} onOpen={report.show} />
          ))}
        </section>
      )}
      <Modal open={report.open} title="Отчёт о тренировке" onClose={report.close}>
        {reported && (
          <ClientOwnWorkoutView
            workout={reported}
            caption={clientWorkoutSourceLabel(reported, programs)}
            onEdit={saveClientWorkout && isClientWorkoutOver(reported, today) ? () => edit(reported) : undefined}
          />
        )}
      </Modal>
      {edited && saveClientWorkout && (
        <ClientReportEditor
          open
          workout={edited}
          previousWorkouts={workouts.filter(({ clientId }) => clientId === edited.clientId)}
          onSave={async (workout) => {
            // A failed save throws here, so the list is not reloaded, the report does not open,
            // and the error reaches the editor that called. On success the report shows the
            // returned record rather than the one sent, without waiting for the reload.
            const saved = await saveClientWorkout(workout);
            onSaved();
            report.show(saved);
          }}
          onClose={() => setEdited(null)}
        />
      )}
    </>
  );
}

function WorkoutRow({ workout, onOpen }: { readonly workout: ClientWorkout; onOpen(workout: ClientWorkout): void }) {
  // A client who is not in the store still gets a row, under a general word in place of the name.
  const name = useAppSelector(({ clients }) => byId(clients).get(workout.clientId)?.name ?? 'Клиент');
  const program = useAppSelector(({ programs }) => programDayLabel(workout, programs));
  const { title, doneSets, plannedSets } = summarizeClientWorkout(workout);
  // A workout in progress has its badge whatever was done. A finished one has a badge only with at
  // least one set done: 5 of 12 shows it, 0 of 12 shows none.
  const isOver = isClientWorkoutOver(workout, useToday());
  // End and duration are shown only behind a start; without a start the whole line is left out.
  const { start, end, duration } = clientWorkoutTimes(workout);
  return (
    <ListRow
      data-testid="cal2-own-workout"
      trailing={
        isOver ? doneSets > 0 && <Badge variant="success">Завершена</Badge> : <Badge variant="info">В процессе</Badge>
      }
      onClick={() => onOpen(workout)}
    >
      <b className="truncate">{name}</b>
      <span className="small truncate">{program ?? title}</span>
      {start && (
        <span className="small muted">
          {start}
          {end && ` — ${end}`}
          {duration && ` · ${duration}`}
        </span>
      )}
      <span className="small muted">
        Подходов {doneSets} из {plannedSets}
      </span>
    </ListRow>
  );
}
