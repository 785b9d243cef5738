/*
 * Shows the workout a report is compared with as a chip, and opens a sheet with the earlier held
 * workouts to choose another. The choice itself is not kept here: it goes out through onChoose and
 * is expected back as compared, which fills the chip and marks the selected row. Only the open
 * flag of the sheet is local.
 */
import { useState } from 'react';
import { formatPastDate } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import { formatNumberRu } from '@/core/text/numbers';
import { dumbbellExerciseIds } from '@/model/exercises/dumbbellExercises';
import type { Session } from '@/model/records/session';
import { formatSessionWhen } from '@/model/schedule/sessionWhen';
import { previousHeldSessions } from '@/model/sessions/heldSessions';
import { historyItemOf, type SessionHistoryItem } from '@/model/workouts/session/sessionReport';
import { useWorkoutScopedState } from '@/state/CoachWorkoutScope';
import { Chip } from '@/ui/controls/Chip';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';
import { GrowingList } from '@/ui/layout/GrowingList';

interface CompareChoiceProps {
  readonly session: Session;
  readonly compared: Session | null;
  readonly onChoose: (sessionId: string) => void;
}

/** Which earlier workout the report's changes are counted against. */
export function CompareChoice({ session, compared, onChoose }: CompareChoiceProps) {
  const state = useWorkoutScopedState();
  const [open, setOpen] = useState(false);
  const today = useToday();
  const candidates = previousHeldSessions(state.sessions, session);
  // Without an earlier held workout there is nothing to compare with, so the chip is left out as
  // well.
  if (candidates.length === 0) return null;

  // Builds the summary for both the chip and the rows, so a workout shows the same volume in
  // either place.
  const itemOf = (other: Session) => historyItemOf(state, other, dumbbellExerciseIds(state.exercises));

  function noteOf({ session: other, dayName }: SessionHistoryItem): string {
    const name = dayName ?? 'без программы';
    // The dayId is checked first, because two sessions without a program would otherwise match
    // null with null and be marked as the same program day.
    const isSameDay = session.dayId && other.programId === session.programId && other.dayId === session.dayId;
    return isSameDay ? `${name} · тот же день программы` : name;
  }

  return (
    <div className="row row--wrap">
      <span className="small muted">Сравнение с</span>
      <Chip size="sm" data-testid="report-compare-chip" onClick={() => setOpen(true)}>
        {compared ? `${formatPastDate(compared.date, today)} · ${volumeText(itemOf(compared))}` : 'выбрать тренировку'}{' '}
        ▾
      </Chip>
      <BottomSheet open={open} title="С какой тренировкой сравнить" onClose={() => setOpen(false)}>
        <div data-testid="report-compare-list">
          <GrowingList items={candidates}>
            {(other) => {
              const item = itemOf(other);
              return (
                <ListRow
                  key={other.id}
                  selected={other.id === compared?.id}
                  aria-pressed={other.id === compared?.id}
                  data-testid="report-compare-option"
                  trailing={<span className="small muted">{volumeText(item)}</span>}
                  onClick={() => {
                    // The sheet closes on any tap, even on the workout already selected.
                    onChoose(other.id);
                    setOpen(false);
                  }}
                >
                  <RowText title={formatSessionWhen(other, today)} note={noteOf(item)} />
                </ListRow>
              );
            }}
          </GrowingList>
        </div>
      </BottomSheet>
    </div>
  );
}

/**
 * Null and zero differ here: a volume of 0 is still written in kilograms, while null falls back to
 * the number of sets. Null with 12 sets reads «12 подх.», and null with none reads «без подходов».
 */
function volumeText({ loadVolume, totalSets }: SessionHistoryItem): string {
  if (loadVolume !== null) return `${formatNumberRu(loadVolume, 2)} кг`;
  return totalSets > 0 ? `${totalSets} подх.` : 'без подходов';
}
