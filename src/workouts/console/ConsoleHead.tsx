/*
 * Draws the top of the console: the client's name, a line of facts about the session, the menu
 * button and a strip with one part per exercise. The figures are worked out from the rows and sets
 * in `live` at each render, so nothing here has to be kept in step with them.
 */
import { formatShortDayMonth } from '@/core/dates/dateTexts';
import { formatNumberRu } from '@/core/text/numbers';
import { dumbbellExerciseIds } from '@/model/exercises/dumbbellExercises';
import type { Session } from '@/model/records/session';
import { sessionTimeText } from '@/model/schedule/sessionWhen';
import { exerciseProgress } from '@/model/workouts/console/consoleRows';
import { totalSessionTonnage } from '@/model/workouts/session/volume';
import { useAppSelector } from '@/state/store/storeHooks';
import { IconButton } from '@/ui/controls/IconButton';
import { Icon } from '@/ui/icons/Icon';
import { ProgressStrip } from '@/workouts/marking/ProgressStrip';
import { usePersonName } from '@/workouts/screen/usePersonName';
import { WorkoutScreenHead } from '@/workouts/screen/WorkoutScreen';
import type { ConsoleState } from './useConsoleTarget';

interface ConsoleHeadProps {
  readonly session: Session;
  readonly live: ConsoleState;
  readonly onClose: () => void;
  readonly onMenu: () => void;
}

export function ConsoleHead({ session, live: { rows, sets, current }, onClose, onMenu }: ConsoleHeadProps) {
  const nameOf = usePersonName();
  const paired = useAppSelector((state) => dumbbellExerciseIds(state.exercises));
  const tonnage = totalSessionTonnage(sets, paired);
  // A fact that does not apply is falsy and is filtered out before joining: with a tonnage of 0
  // the line shows date and time with no separator left hanging.
  const facts = [
    formatShortDayMonth(session.date),
    sessionTimeText(session),
    tonnage > 0 && `${formatNumberRu(tonnage, 2)} кг`,
  ];
  // The strip finds the current part by identity, so `current.row` has to be the same object as in
  // `rows`; a copy would leave no part marked. Without a current exercise none is marked either.
  return (
    <>
      <WorkoutScreenHead
        title={nameOf(session.clientId)}
        subtitle={facts.filter(Boolean).join(' · ')}
        subtitleTestId="wt-conduct-sub"
        onBack={onClose}
        action={
          <IconButton aria-label="Действия с тренировкой" data-testid="wt-header-menu" onClick={onMenu}>
            <Icon name="more" />
          </IconButton>
        }
      />
      <ProgressStrip
        parts={rows.map((row) => ({
          key: row.execution.id,
          share: exerciseProgress(row),
          current: row === current?.row,
        }))}
      />
    </>
  );
}
