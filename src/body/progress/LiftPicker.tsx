/*
 * Names the lift on the chart and lets another be picked from a searchable sheet. The button sets
 * the open state that the bottom sheet follows; a row tapped in the sheet sends its exercise id
 * through pick, which hands it to the owner and closes the sheet. The charted lift is not stored
 * here, so the button shows another name only once the owner passes a new charted prop.
 */
import { useState } from 'react';
import type { ExerciseProgress } from '@/model/progress/exerciseProgress';
import { searchLifts } from '@/model/progress/progressLists';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';
import { SearchField } from '@/ui/forms/SearchField';
import { ExerciseProgressRow } from './ExerciseProgressRow';
import './LiftPicker.css';

interface LiftPickerProps {
  readonly lifts: readonly ExerciseProgress[];
  readonly charted: ExerciseProgress;
  readonly onPick: (exerciseId: string) => void;
}

/** Names the charted lift, and opens the list of all. */
export function LiftPicker({ lifts, charted, onPick }: LiftPickerProps) {
  const [open, setOpen] = useState(false);
  function pick(exerciseId: string) {
    onPick(exerciseId);
    setOpen(false);
  }
  return (
    <>
      <button
        type="button"
        className="xp-pick"
        aria-haspopup="dialog"
        data-testid="progress-chart-pick"
        onClick={() => setOpen(true)}
      >
        <span className="muted">График:</span>
        <b className="grow truncate">{charted.name}</b>
        <span className="xp-pick__all">Все {lifts.length} ▾</span>
      </button>
      <BottomSheet open={open} title="Упражнение для графика" onClose={() => setOpen(false)}>
        <LiftChoices lifts={lifts} onPick={pick} />
      </BottomSheet>
    </>
  );
}

function LiftChoices({ lifts, onPick }: Omit<LiftPickerProps, 'charted'>) {
  const [query, setQuery] = useState('');
  // Worked out anew from the query on each render, so there is no second list to keep in step.
  // When nothing is found, the caption says so in place of telling the order.
  const found = searchLifts(lifts, query);
  return (
    <div className="xp-pick__sheet stack stack--tight">
      <SearchField
        placeholder="Найти упражнение"
        value={query}
        data-testid="progress-chart-search"
        onChange={setQuery}
      />
      <p className="small muted">{found.length > 0 ? 'Последние — сверху' : 'Ничего не нашлось'}</p>
      <div data-testid="progress-chart-choices">
        {found.map((lift) => (
          <ExerciseProgressRow key={lift.exerciseId} progress={lift} onOpen={() => onPick(lift.exerciseId)} />
        ))}
      </div>
    </div>
  );
}
