/*
 * Picks a program day in two steps inside one bottom sheet: first the program, then one of its
 * days. The browsed state decides which of the two lists is drawn, and the back link sets it to
 * null again. Picking a day only reports the program id and the day; closing the sheet is left to
 * the parent.
 */
import { useState } from 'react';
import { formatExerciseCount } from '@/core/text/plural';
import { sortedByName } from '@/core/text/sortedByName';
import type { Program, ProgramDay } from '@/model/records/program';
import { byId } from '@/model/slices/sliceIndex';
import { useAppSelector } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { ListRow, RowChevron, RowText } from '@/ui/controls/ListRow';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';

interface ProgramDaySheetProps {
  readonly open: boolean;
  readonly clientId: string;
  readonly onChoose: (programId: string, day: ProgramDay) => void;
  readonly onClose: () => void;
}

export function ProgramDaySheet({ open, clientId, onChoose, onClose }: ProgramDaySheetProps) {
  const programs = useAppSelector((state) => state.programs);
  const assignedId = useAppSelector((state) => byId(state.clients).get(clientId)?.programId);
  // Holds the program itself rather than its id, so the day list shows it as it was when tapped.
  const [browsed, setBrowsed] = useState<Program | null>(null);
  // Puts the client's assigned program first: when a is the assigned one, the result is 0 - 1 = -1
  // and a moves ahead. Other pairs compare as 0 and, as the sort is stable, stay in order by name.
  // Without an assigned program nothing moves.
  const listed = sortedByName(programs).sort((a, b) => Number(b.id === assignedId) - Number(a.id === assignedId));
  return (
    <BottomSheet open={open} title={browsed?.name ?? 'Программа'} onClose={onClose}>
      <div data-testid="wt-program-sheet">
        {browsed ? (
          <>
            <Button variant="link" data-testid="wt-program-back" onClick={() => setBrowsed(null)}>
              ‹ Все программы
            </Button>
            {browsed.days.length === 0 && <p className="muted">В программе пока нет дней.</p>}
            {browsed.days.map((day) => (
              <ListRow key={day.id} data-testid="wt-program-day" onClick={() => onChoose(browsed.id, day)}>
                <RowText title={day.name} note={formatExerciseCount(day.exercises.length)} />
              </ListRow>
            ))}
          </>
        ) : (
          listed.map((program) => (
            <ListRow
              key={program.id}
              data-testid="wt-program-row"
              trailing={<RowChevron />}
              onClick={() => setBrowsed(program)}
            >
              <RowText title={program.name} note={program.id === assignedId && 'назначена клиенту'} />
            </ListRow>
          ))
        )}
      </div>
    </BottomSheet>
  );
}
