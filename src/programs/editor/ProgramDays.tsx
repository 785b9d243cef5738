/*
 * Lets a coach edit the days of a program: tabs select one, a panel shows it, and dialogs pick
 * exercises, edit an entry or delete the day. The program comes in as a prop and edits go to store
 * actions, so the state here is just the selected position and what each dialog was opened for.
 * Because the selection is a position and not an id, adding, moving or deleting a day has to be
 * followed by a matching setIndex. The dialogs act on the day they were opened for, whichever tab
 * is selected.
 */
import { useState } from 'react';
import { clamp } from '@/core/arithmetic';
import { createId } from '@/core/ids/createId';
import { ExercisePicker } from '@/exercises/picker/ExercisePicker';
import { newProgramDay } from '@/model/programs/newProgram';
import type { Exercise } from '@/model/records/exercise';
import type { Program, ProgramDay, ProgramExercise } from '@/model/records/program';
import { byId } from '@/model/slices/sliceIndex';
import { isCardioExercise } from '@/model/workouts/sets/cardio';
import { newProgramEntry } from '@/model/workouts/sets/setPlans';
import { useAppActions, useAppSelector } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { Modal } from '@/ui/dialogs/Modal';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { EmptyState } from '@/ui/layout/EmptyState';
import { DeleteDayDialog } from './DeleteDayDialog';
import { ProgramDayPanel } from './ProgramDayPanel';
import { ProgramEntryForm } from './ProgramEntryForm';
import './ProgramDays.css';

/** The tabs of a program's days, the selected day, and the dialogs that edit it. */
export function ProgramDays({ program }: { readonly program: Program }) {
  const { id: programId, days } = program;
  const exercises = useAppSelector((state) => state.exercises);
  const actions = useAppActions();
  const [wantedIndex, setIndex] = useState(0);
  // Holds the day and not just a flag, so the picked exercises go to the day whose button was
  // pressed.
  const [pickingFor, setPickingFor] = useState<ProgramDay | null>(null);
  // The day's id travels with the entry because the update action needs both.
  const editing = useRecordSheet<{ dayId: string; entry: ProgramExercise }>();
  const deletion = useRecordSheet<ProgramDay>();
  // The wanted position can point past the end. With three days, 3 becomes 2; with none, the upper
  // bound is max(0, -1) = 0, `day` is undefined and the empty state shows.
  const index = clamp(wantedIndex, 0, Math.max(0, days.length - 1));
  const day = days[index];
  const library = byId(exercises);
  const edited = editing.record;
  const doomed = deletion.record;

  // Makes an entry with a new id for each picked exercise, in the order they were picked. An
  // exercise already in the day isn't skipped.
  function addPicked(dayId: string, picked: readonly Exercise[]) {
    for (const exercise of picked) {
      // The picker may return an exercise that the library doesn't hold. It is added before the
      // entry that refers to it by id; without it the row would show only the placeholder name.
      if (!library.has(exercise.id)) actions.addExercise(exercise);
      const entry = newProgramEntry(createId('pe'), exercise.id, isCardioExercise(exercise));
      actions.addDayExercise(programId, dayId, entry);
    }
    setPickingFor(null);
  }

  return (
    <>
      <div className="program-days">
        {days.length > 0 && (
          <div className="program-days__tabs" role="tablist" aria-label="Дни программы">
            {days.map(({ id, name }, at) => (
              <button
                // A renamed tab is made anew, because it has to be scrolled into sight again.
                key={`${id} ${name}`}
                ref={at === index ? scrollToTab : undefined}
                type="button"
                role="tab"
                className="program-days__tab truncate"
                aria-selected={at === index}
                onClick={() => setIndex(at)}
              >
                {name}
              </button>
            ))}
          </div>
        )}
        <Button
          variant="ghost"
          className="program-days__add"
          onClick={() => {
            actions.addDay(programId, newProgramDay(days, createId));
            // `days` is still the list from before the action, so its length is the position of a
            // day added at the end: with two days the new one gets index 2.
            setIndex(days.length);
          }}
        >
          + День
        </Button>
      </div>
      {day ? (
        <ProgramDayPanel
          key={day.id}
          day={day}
          exerciseById={library}
          isFirst={index === 0}
          isLast={index === days.length - 1}
          onRename={(name) => actions.renameDay(programId, day.id, name)}
          onDelete={() => deletion.show(day)}
          onMove={(direction) => {
            actions.moveDay(programId, day.id, direction);
            // Follows the moved day so that it stays selected: from 1, moving up gives 0. The
            // panel disables the arrows at the ends, so this doesn't step outside the list.
            setIndex(direction === 'up' ? index - 1 : index + 1);
          }}
          onAddExercise={() => setPickingFor(day)}
          onEditExercise={(entry) => editing.show({ dayId: day.id, entry })}
          onRemoveExercise={(entryId) => actions.removeDayExercise(programId, day.id, entryId)}
          onMoveExercise={(entryId, direction) => actions.moveDayExercise(programId, day.id, entryId, direction)}
        />
      ) : (
        <EmptyState
          title="В программе пока нет дней"
          description="Добавьте день, чтобы начать наполнять программу упражнениями."
        />
      )}

      {pickingFor && (
        <ExercisePicker
          exercises={exercises}
          title="Добавить упражнения в день"
          onSelectMany={(picked) => addPicked(pickingFor.id, picked)}
          onClose={() => setPickingFor(null)}
        />
      )}
      {edited && (
        <Modal open={editing.open} title="Изменить упражнение" closeOnBackdrop={false} onClose={editing.close}>
          <ProgramEntryForm
            key={editing.key}
            exercise={library.get(edited.entry.exerciseId)}
            initial={edited.entry}
            onCancel={editing.close}
            onSubmit={(entry) => {
              // Uses the id kept when the form was opened, not that of the selected day.
              actions.updateDayExercise(programId, edited.dayId, entry);
              editing.close();
            }}
          />
        </Modal>
      )}
      {doomed && (
        <DeleteDayDialog
          open={deletion.open}
          program={program}
          day={doomed}
          onClose={deletion.close}
          onConfirm={() => {
            deletion.close();
            actions.deleteDay(programId, doomed.id);
            // Selects the day before the deleted one: after deleting index 2 it is 1. Deleting
            // index 0 stays at 0, where the next day now stands.
            setIndex(Math.max(0, index - 1));
          }}
        />
      )}
    </>
  );
}

/**
 * React calls a ref callback with null when it detaches, hence the optional call. Being one
 * function for the whole module, it runs when the ref moves to another tab or a tab is made anew;
 * an inline arrow would run, and scroll, on every render.
 */
function scrollToTab(tab: HTMLElement | null): void {
  // "nearest" scrolls only as far as needed, and not at all when the tab is already in sight.
  tab?.scrollIntoView({ block: 'nearest', inline: 'nearest' });
}
