/*
 * Runs a session of the coach's plan as a live workout: cards with set tiles, and one panel for
 * the set to mark or correct. On each render `currentTarget` derives that set from the plan, from
 * the tile he chose and from the exercise that is under way. Submitting goes through `actions`,
 * after which the selection is dropped and the panel moves to the next unmarked set. Numbers he
 * entered are kept until they are saved, so that a mark taken back does not lose them. When no set
 * is left to show, a finish block takes the panel's place.
 */
import { useState } from 'react';
import { ConductFrame, FinishBlock } from '@/client-app/workouts/conduct/ConductFrame';
import { useTypedSet } from '@/client-app/workouts/conduct/useTypedSet';
import { sameValue } from '@/core/fields';
import { unreadCoachMessages } from '@/model/chat/chatMessages';
import { plannedSetAt } from '@/model/client-app/sessionPlan';
import type { ShownPlan, ShownRow } from '@/model/client-app/shownPlan';
import type { Session } from '@/model/records/session';
import type { PlannedSet } from '@/model/records/setPlan';
import { loggedSetValues, type SetPanelValues, unloggedSetValues } from '@/model/workouts/console/consoleEdits';
import { loadOf, setSubtitle, valuesAfter } from '@/model/workouts/console/consoleRows';
import { exerciseTraits } from '@/model/workouts/console/exerciseTraits';
import { countMarkedTiles, nextUnmarkedSet, type SetTileState } from '@/model/workouts/marks/setTiles';
import { exerciseInPlaceOf } from '@/model/workouts/session/executions';
import { latestSet, setsOfSession } from '@/model/workouts/session/sessionSets';
import { executionsOfSession, findSet } from '@/model/workouts/workoutIndex';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { IconButton } from '@/ui/controls/IconButton';
import { ListRow } from '@/ui/controls/ListRow';
import { Icon } from '@/ui/icons/Icon';
import { SectionTitle } from '@/ui/layout/Page';
import { Callout } from '@/ui/notices/Callout';
import { CardList } from '@/workouts/list/CardList';
import type { SetTileView } from '@/workouts/marking/SetTile';
import { WorkoutExerciseCard } from '@/workouts/marking/WorkoutExerciseCard';
import { WorkoutSetPanel } from '@/workouts/marking/WorkoutSetPanel';
import { AddExerciseButton } from '@/workouts/screen/AddExerciseButton';
import { type PlanProps, SetupAndNote } from './planParts';
import { usePlanDialogs } from './usePlanDialogs';
import './ClientCoachConduct.css';

interface ClientCoachConductProps extends PlanProps {
  readonly session: Session;
  readonly title: string;
  readonly subtitle: string;
  readonly onBack: () => void;
  readonly onChat: () => void;
}

/**
 * Points at a tile by its row and place, not by the tile itself, because the plan may be rebuilt
 * while the selection lasts; `currentTarget` finds the tile again.
 */
interface Selection {
  /** As it was when he chose it. */
  readonly row: ShownRow;
  readonly setIndex: number;
}

/**
 * `panelKey` ties the numbers to one exercise, one set and one state of its tile, so they return
 * only to the panel they were entered in.
 */
interface EnteredSet {
  readonly panelKey: string;
  readonly values: SetPanelValues;
}

interface Target {
  readonly row: ShownRow;
  readonly tile: SetTileState;
}

/** The coach's plan as a live workout, for a client who may enter what he really did. */
export function ClientCoachConduct(props: ClientCoachConductProps) {
  const { data, plan, actions, session, title, onBack } = props;
  // Governs changes to the plan: adding sets and exercises, moving and restoring. Marking sets
  // does not depend on it here.
  const canEdit = data.clientEditExercisesEnabled;
  const [selected, setSelected] = useState<Selection | null>(null);
  // He has added a set to an exercise that was complete, to do it now.
  const [resumed, setResumed] = useState<string>();
  const typed = useTypedSet();
  const [folded, setFolded] = useState(false);
  // A count and not a flag, because several cards may have their setup open at once; the panel is
  // hidden until all are closed.
  const [openSetups, setOpenSetups] = useState(0);
  // Until the server has them: when a mark is taken back, its panel returns with the numbers that he had entered.
  const [entered, setEntered] = useState<readonly EnteredSet[]>([]);
  const { openMenu, openPicker, dialogs } = usePlanDialogs(props);

  // An exercise that `actions` asks to return to goes before the one with the latest stored set.
  const latest = actions.returnTo ?? latestSet(setsOfSession(data.workoutSets, session.id))?.exerciseId;
  const executions = executionsOfSession(data.exerciseExecutions, session.id);
  // Open means that at least one set is neither done nor skipped. Below, candidates for the
  // exercise under way are tried in order: being typed into, selected, resumed, latest. One that
  // is no longer open is first exchanged through `exerciseInPlaceOf`, and the first that has a row
  // in the plan wins.
  const isOpen = (id: string) => plan.rows.some((row) => row.exerciseId === id && closedCount(row) < row.tiles.length);
  // What the coach marks in another exercise must not take away the one that he has chosen or is typing into.
  const underWay = [typed.exercise, selected?.row.exerciseId, resumed, latest]
    .map((id) => (!id || isOpen(id) ? id : exerciseInPlaceOf(id, executions)))
    .find((id) => plan.rows.some((row) => row.exerciseId === id));
  const current = currentTarget(plan, selected, underWay);
  const { marked, total } = countMarkedTiles(plan.rows.map(({ tiles }) => tiles));
  const unread = unreadCoachMessages(data.workoutMessages, session).length;
  const storedSet = ({ setId }: SetTileState) => findSet(data.workoutSets, setId ?? '');
  const traitsOf = ({ name, exerciseId }: ShownRow) => ({
    name,
    ...exerciseTraits(data.exercises, exerciseId),
  });

  // A new choice replaces the other hints too: a resumed exercise or half-typed numbers would
  // otherwise still decide which exercise is under way.
  function select(next: Selection | null) {
    setSelected(next);
    setResumed(undefined);
    typed.forget();
  }

  /** What the next tap would mark: the plan, moved as he has moved it in the sets before. */
  function offeredSet(row: ShownRow, { setIndex }: SetTileState): PlannedSet {
    // Skipped sets are passed over, since they carry no values to go by. With tiles client,
    // coach-skipped, none, the third is offered values based on the first.
    const done = row.tiles.slice(0, setIndex).findLast(({ state }) => state === 'client' || state === 'coach');
    const planned = row.tiles.map((_, place) => plannedSetAt(row, place));
    // Both places are passed so that the plan's own step between the two sets can be applied. -1
    // stands for no set done before.
    return valuesAfter(done && storedSet(done), planned, done?.setIndex ?? -1, setIndex);
  }

  function tileView(row: ShownRow, tile: SetTileState): SetTileView {
    const set = storedSet(tile);
    // Comparing by identity works because `current` is taken from the same `plan` in the same
    // render.
    const isCurrent = tile === current?.tile;
    // A tile without a stored set shows the same values that its panel would offer, so the card
    // and the panel agree.
    if (!set) return { ...offeredSet(row, tile), status: isCurrent ? 'current' : 'next' };
    return {
      ...loadOf(set),
      status: 'done',
      selected: isCurrent,
      limit: set.effort === 3,
      skipped: tile.state === 'coach-skipped',
      ...(!isEditable(tile) && { readOnly: true, note: 'тренер' }),
    };
  }

  function addSet(row: ShownRow) {
    void actions.addSet(row);
    // `row` is as it was before the new set. If it still had an open set, the current choice
    // stays. If all were closed, say 3 of 3, the added fourth should come next, so the exercise is
    // resumed.
    if (closedCount(row) < row.tiles.length) return;
    select(null);
    // Has to follow `select`, which clears `resumed`; in the other order the exercise would be
    // forgotten at once.
    setResumed(row.exerciseId);
  }

  function renderCard(row: ShownRow) {
    const closed = closedCount(row);
    return (
      <WorkoutExerciseCard
        {...traitsOf(row)}
        tiles={row.tiles.map((tile) => tileView(row, tile))}
        state={closed === row.tiles.length ? 'done' : row === current?.row ? 'current' : 'next'}
        count={`${closed} из ${row.tiles.length}`}
        aboveTiles={
          <>
            {row.replacedFrom && (
              <p className="small muted" data-testid="client-coach-conduct-replaced">
                вместо «{row.replacedFrom}»
              </p>
            )}
            {row.addedByClient && (
              <p className="small muted" data-testid="client-coach-conduct-added">
                добавлено вами
              </p>
            )}
            <SetupAndNote
              data={data}
              actions={actions}
              row={row}
              noteTestId="client-coach-conduct-note"
              onOpenChange={(open) => setOpenSetups((count) => count + (open ? 1 : -1))}
            />
          </>
        }
        onTileClick={(setIndex) => {
          // A tile marked by the coach can be tapped too, but `currentTarget` passes over it, and
          // the panel shows the next unmarked set.
          select({ row, setIndex });
          setFolded(false);
        }}
        onAddSet={canEdit ? () => addSet(row) : undefined}
        onMenu={() => openMenu(row)}
      />
    );
  }

  function renderPanel({ row, tile }: Target) {
    const set = storedSet(tile);
    const planned = plannedSetAt(row, tile.setIndex);
    // The state is part of the key: marking the third set of exercise `e` turns `e,2,none` into
    // `e,2,client`, and taking the mark back restores the first key, under which the entered
    // numbers are found.
    const panelKey = [row.exerciseId, tile.setIndex, tile.state].join();
    // «На время» may have been a slip: a set without repetitions goes back to the planned ones.
    const usual = set
      ? { ...loggedSetValues(set), reps: set.reps || planned.reps }
      : unloggedSetValues(offeredSet(row, tile));
    // While a change of the row is on its way, a tap corrects nothing, and the panel stays as it is.
    const whenFree = (act: () => void) => {
      // Only sets that are already stored are held back; a new one can be marked while the row is
      // busy. Returning here also keeps the selection, so the panel does not jump away.
      if (set && actions.isBusy(row)) return;
      act();
      // Lets the panel go on to the next unmarked set at once, without waiting for the server.
      select(null);
    };
    // A correction that failed is offered again only with the message: the set may be corrected elsewhere since.
    const returned = set && !actions.error ? undefined : entered.find((one) => one.panelKey === panelKey)?.values;
    // A stored set opens in edit mode and can be deleted; an open one reports typing, so that the
    // exercise being typed into stays under way.
    return (
      <WorkoutSetPanel
        setKey={returned ? panelKey : typed.keyOf(row.exerciseId, panelKey)}
        onTyped={set ? undefined : () => typed.keep(row.exerciseId, panelKey)}
        {...traitsOf(row)}
        timedSwitch
        subtitle={setSubtitle(tile.setIndex, row.tiles.length)}
        mode={set ? 'edit' : 'next'}
        initial={usual}
        entered={returned}
        allowDrops={Boolean(planned.drops?.length || usual.drops?.length)}
        showTechnique={false}
        onSubmit={(values) =>
          whenFree(() => {
            // The object is also the mark of this one submission, compared by identity when the
            // answer comes.
            const sent = { panelKey, values };
            // Keeps at most one entry for each panel: a second submission replaces the first.
            const others = (now: typeof entered) => now.filter((one) => one.panelKey !== panelKey);
            // A set that is marked as it was offered goes on following the plan.
            setEntered((now) => (sameValue(values, usual) ? others(now) : [...others(now), sent]));
            void actions.submit(row, tile, values).then((saved) => {
              // Removes only the entry of this submission, so a late answer cannot drop numbers
              // entered since. When saving fails the entry stays, and the panel can offer the
              // numbers again.
              if (saved) setEntered((now) => now.filter((one) => one !== sent));
            });
          })
        }
        onDelete={set && (() => whenFree(() => actions.unmark(row, tile)))}
      />
    );
  }

  // `every` is true for an empty list, so the length is checked first; otherwise a plan without
  // exercises would count as finished.
  const finish = plan.rows.length > 0 && plan.rows.every((row) => closedCount(row) === row.tiles.length) && (
    <FinishBlock
      text={`Все подходы отмечены — ${actions.isWriting ? 'отправляем тренеру…' : 'тренер их видит.'}`}
      testId="client-coach-conduct-finish"
    >
      <Button size="lg" data-testid="client-coach-conduct-done" onClick={() => onBack()}>
        Готово
      </Button>
    </FinishBlock>
  );

  // The panel has priority over the finish block, so a done set can still be corrected after the
  // whole workout is complete. In the strip, 2 closed sets of 4 give a share of 0.5, and
  // `Math.max` avoids dividing by zero for a row without sets.
  return (
    <ConductFrame
      label={title}
      testId="client-coach-conduct"
      head={{
        title,
        subtitle: `${props.subtitle} · подходов ${marked} из ${total}`,
        subtitleTestId: 'client-coach-conduct-sub',
        backLabel: 'Назад',
        onBack,
        action: (
          <IconButton
            className="coach-conduct__chat"
            aria-label="Чат с тренером"
            data-unread={unread > 0 || undefined}
            data-testid="client-coach-conduct-chat"
            onClick={() => props.onChat()}
          >
            <Icon name="message" />
          </IconButton>
        ),
      }}
      strip={plan.rows.map((row) => ({
        key: row.key,
        share: closedCount(row) / Math.max(1, row.tiles.length),
        current: row === current?.row,
      }))}
      notices={
        actions.error && (
          <Callout tone="danger" testId="client-plan-error">
            {actions.error}
          </Callout>
        )
      }
      panel={current ? renderPanel(current) : finish}
      peek={
        current && { name: current.row.name, subtitle: setSubtitle(current.tile.setIndex, current.row.tiles.length) }
      }
      folded={folded}
      onFold={setFolded}
      panelHidden={openSetups > 0 || plan.rows.length === 0}
      followKey={[current?.row.key, current?.tile.setIndex].join()}
      dialogs={dialogs}
    >
      <CardList
        groups={plan.groups.map((group) => group.map((row) => ({ key: row.key, card: renderCard(row) })))}
        onMove={canEdit ? actions.move : undefined}
        testIdPrefix="client-coach-conduct"
      />
      {canEdit && <AddExerciseButton testId="client-coach-conduct-add" onClick={openPicker} />}
      {plan.removed.length > 0 && (
        <div className="stack" data-testid="client-coach-conduct-removed">
          <SectionTitle>Убрано из тренировки:</SectionTitle>
          <Card variant="flat-list">
            {plan.removed.map((row) => (
              <ListRow
                key={row.entryId}
                trailing={
                  canEdit && (
                    <Button
                      variant="link"
                      data-testid="client-coach-conduct-restore"
                      onClick={() => actions.restore(row)}
                    >
                      Вернуть
                    </Button>
                  )
                }
              >
                <span className="muted">{row.name}</span>
              </ListRow>
            ))}
          </Card>
        </div>
      )}
    </ConductFrame>
  );
}

/** A selected tile gives way to the next unmarked one when the coach's mark takes it. */
function currentTarget({ rows, groups }: ShownPlan, selected: Selection | null, underWay?: string): Target | null {
  // The row gets another key when the coach begins the workout.
  const chosenRow =
    rows.find(({ key }) => key === selected?.row.key) ?? rows.find(({ entryId }) => entryId === selected?.row.entryId);
  // Guarded by `selected`, because without a selection the search above compares with undefined
  // and its result means nothing.
  const chosen = selected && chosenRow?.tiles[selected.setIndex];
  // The choice holds only while the tile exists and is his to edit; if the coach has marked it
  // meanwhile, the search below takes over.
  if (chosenRow && chosen && isEditable(chosen)) return { row: chosenRow, tile: chosen };
  // The search is given the index of the exercise under way, or -1 when there is none. Groups are
  // passed as row indices, and the answer is read back from `rows` by index.
  const next = nextUnmarkedSet(
    rows.map(({ tiles }) => tiles),
    groups.map((group) => group.map(({ index }) => index)),
    rows.findIndex(({ exerciseId }) => exerciseId === underWay),
  );
  const row = next && rows[next.exercise];
  const tile = next && row?.tiles[next.set];
  // Null when nothing is left to mark, which makes room for the finish block.
  return row && tile ? { row, tile } : null;
}

/**
 * He may mark an open set and change his own; what the coach has marked or skipped stays as it is.
 */
function isEditable({ state }: SetTileState): boolean {
  return state === 'none' || state === 'client';
}

/** Done or skipped. */
function closedCount({ tiles }: ShownRow): number {
  // For tiles client, coach-skipped and none this gives 2. Whether a row is open, its card's
  // state, the strip and the finish block all rest on this count, so they agree on skipped sets.
  return tiles.filter(({ state }) => state !== 'none').length;
}
