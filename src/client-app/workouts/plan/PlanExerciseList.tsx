/*
 * Draws a session's plan as rows of numbered set tiles, with a progress line below and a sheet
 * that explains one exercise. The plan comes in already grouped, with a state on each tile. A tap
 * passes the row and the tile to `actions`, and the result comes back through new props, so no
 * mark is held here. The only state of its own is the row whose sheet is open. Both a row's
 * message button and the sheet lead to the chat through `onAsk`, and both lose that way when it is
 * absent.
 */
import { useState } from 'react';
import { ExerciseNumber } from '@/client-app/workouts/ExerciseNumber';
import { ExerciseTechniqueSheet } from '@/exercises/media/ExerciseTechniqueSheet';
import { plannedSetsText } from '@/model/client-app/planTexts';
import type { ShownRow } from '@/model/client-app/shownPlan';
import { tickedSet } from '@/model/client-app/tickedSet';
import { exerciseMediaKind } from '@/model/exercises/exerciseMedia';
import type { SessionStatus } from '@/model/records/session';
import { byId } from '@/model/slices/sliceIndex';
import { markingNoticeText } from '@/model/workouts/marks/markTexts';
import { countMarkedTiles, type SetTileState } from '@/model/workouts/marks/setTiles';
import { findSet } from '@/model/workouts/workoutIndex';
import { Card } from '@/ui/controls/Card';
import { IconButton } from '@/ui/controls/IconButton';
import { ProgressBar } from '@/ui/controls/ProgressBar';
import { ToggleOption } from '@/ui/controls/ToggleOption';
import { Icon } from '@/ui/icons/Icon';
import { Callout } from '@/ui/notices/Callout';
import { type PlanProps, SetupAndNote, techniqueOf } from './planParts';
import './PlanExerciseList.css';

/**
 * There is no word for 'picture', because a row leaves out its badge for that kind; the same check
 * narrows `media` to these keys.
 */
const MEDIA_WORDS = { video: 'Видео', photo: 'Фото', animation: 'Анимация' } as const;
/**
 * The ending of a tile's spoken label: the second set reads "Подход 2" while it is open and
 * "Подход 2: сделан" once the client has marked it.
 */
const TILE_WORDS = { none: '', client: ': сделан', coach: ': записал тренер', 'coach-skipped': ': записал тренер' };

interface PlanExerciseListProps extends PlanProps {
  readonly status: SessionStatus;
  /**
   * While false, every tile is disabled and a notice stands in for the progress bar.
   */
  readonly canMark: boolean;
}

/** The plan of a client who may only tick off its sets as they are planned. */
export function PlanExerciseList({ status, ...shared }: PlanExerciseListProps) {
  // `shared` still holds these four, so the spread in `renderRow` hands them to each row; `status`
  // stays behind for the text under the list.
  const { data, plan, actions, onAsk, canMark } = shared;
  // Holds the row as it was when tapped, so later changes to the plan don't alter an open sheet.
  // Null means closed.
  const [explained, setExplained] = useState<ShownRow | null>(null);
  // With 4 of 6 tiles counted as marked the bar stands at about 67 percent. A total of 0 would
  // divide by zero, which is why the bar is then left out.
  const { marked, total } = countMarkedTiles(plan.rows.map(({ tiles }) => tiles));
  const renderRow = (row: ShownRow) => <PlanRow key={row.key} {...shared} row={row} onExplain={setExplained} />;

  // Closes the sheet before the chat opens. `explained` is still the row of this render after the
  // state is cleared, so the question keeps its exercise.
  function askAboutExplained() {
    setExplained(null);
    if (explained) onAsk?.(explained);
  }

  // A group of one is drawn as a plain row, a larger one in a superset frame that takes its key
  // from its first row.
  return (
    <>
      {actions.error && (
        <Callout tone="danger" className="plan-list__error" testId="client-plan-error">
          {actions.error}
        </Callout>
      )}
      {!canMark && (
        <Callout icon="clock" testId="client-plan-not-yet">
          Отметить подходы можно в день тренировки.
        </Callout>
      )}
      <Card padding="none" className="plan-list" data-testid="client-plan-exercises">
        {plan.groups.flatMap((group) =>
          group.length > 1 ? (
            <div key={`superset:${group[0]?.key}`} className="plan-list__superset" data-testid="client-plan-superset">
              <b className="plan-list__label">Суперсет</b>
              {group.map(renderRow)}
            </div>
          ) : (
            group.map(renderRow)
          ),
        )}
      </Card>
      {canMark && total > 0 && (
        <ProgressBar percent={(100 * marked) / total} tone={marked === total ? 'success' : 'accent'} />
      )}
      <p className="small muted" data-testid="client-plan-progress">
        <b>
          Отмечено {marked} из {total}.
        </b>{' '}
        {markingNoticeText(status)}
      </p>
      <ExerciseTechniqueSheet
        exercise={explained && techniqueOf(explained)}
        exercises={data.exercises}
        onClose={() => setExplained(null)}
        onAsk={onAsk && askAboutExplained}
      />
    </>
  );
}

interface PlanRowProps extends Omit<PlanExerciseListProps, 'status'> {
  readonly row: ShownRow;
  readonly onExplain: (row: ShownRow) => void;
}

function PlanRow({ data, actions, row, canMark, onAsk, onExplain }: PlanRowProps) {
  const { name, exerciseId } = row;
  const media = exerciseMediaKind(exerciseId, byId(data.exercises).get(exerciseId));
  // The sets already recorded in this row, in tile order. Tiles without a set drop out: with the
  // first and third of three marked, the list has two entries, so a position in it is not a set
  // index.
  const done = row.tiles.flatMap(({ setId }) => findSet(data.workoutSets, setId ?? '') ?? []);
  // An open tile is recorded with values that `tickedSet` makes from the plan and the sets done so
  // far. Whatever is not open goes to `unmark`, also a coach's tile, so `canToggle` has to keep
  // those disabled.
  const toggle = (tile: SetTileState) =>
    tile.state === 'none' ? actions.submit(row, tile, tickedSet(row, tile.setIndex, done)) : actions.unmark(row, tile);
  // Open tiles can be ticked while another write of the row is under way, so one set can follow
  // another without waiting. Taking off the client's own mark waits until the row is no longer
  // busy.
  const canToggle = ({ state }: SetTileState) =>
    canMark && (state === 'none' || (state === 'client' && !actions.isBusy(row)));

  // Indexes count from 0 and are shown from 1, so `setIndex` 0 is tile 1. A 'coach-skipped' tile
  // is not drawn as selected and has a dash in place of its number.
  return (
    <div className="plan-row" data-testid="client-plan-exercise">
      <ExerciseNumber number={row.index + 1} />
      <div className="plan-row__body">
        <div className="plan-row__head">
          <button
            type="button"
            className="plan-row__name"
            aria-label={`Техника: ${name}`}
            data-testid="client-plan-exercise-open"
            onClick={() => onExplain(row)}
          >
            {name}
          </button>
          {media !== 'picture' && (
            <span className="plan-row__media" data-kind={media} data-testid="client-plan-video-badge">
              <Icon name={media === 'photo' ? 'camera' : 'play'} size={12} />
              {MEDIA_WORDS[media]}
            </span>
          )}
          <p className="plan-row__sets">{plannedSetsText(row)}</p>
        </div>
        <SetupAndNote data={data} actions={actions} row={row} compact />
        <div className="plan-row__foot">
          <fieldset className="plan-row__tiles" aria-label={`Подходы: ${name}`}>
            {row.tiles.map((tile) => (
              <ToggleOption
                key={tile.setIndex}
                size="sm"
                className="plan-row__tile"
                selected={tile.state === 'client' || tile.state === 'coach'}
                disabled={!canToggle(tile)}
                aria-label={`Подход ${tile.setIndex + 1}${TILE_WORDS[tile.state]}`}
                data-state={tile.state}
                data-waits={!canMark || undefined}
                data-testid="client-set-toggle"
                onClick={() => toggle(tile)}
              >
                {(tile.state === 'client' || tile.state === 'coach') && (
                  <Icon name={tile.state === 'coach' ? 'profile' : 'check'} size={14} />
                )}
                {tile.state === 'coach-skipped' ? '—' : tile.setIndex + 1}
              </ToggleOption>
            ))}
          </fieldset>
          {onAsk && (
            <IconButton
              aria-label={`Спросить тренера: ${name}`}
              data-testid="client-plan-ask"
              onClick={() => onAsk(row)}
            >
              <Icon name="message" size={20} />
            </IconButton>
          )}
        </div>
      </div>
    </div>
  );
}
