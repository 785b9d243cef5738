import { useState } from 'react';
import type { PlannedSet } from '@/model/records/setPlan';
import { Button } from '@/ui/controls/Button';
import { SwitchRow } from '@/ui/controls/SwitchRow';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';
import { ConfirmModal } from '@/ui/dialogs/ConfirmModal';
import { CardioFields } from './CardioFields';
import { DropSetEditor } from './DropSetEditor';
import { LoadSteppers } from './LoadSteppers';
import { useSetDraft } from './useSetDraft';
import './SetEditSheet.css';

interface SetEditSheetProps {
  readonly exerciseName: string;
  /** From 0. */
  readonly setIndex: number;
  readonly setCount: number;
  /** Read once: for another set, give the sheet another key. */
  readonly initial: PlannedSet;
  /** The client's set at this position last time. */
  readonly previousLabel?: string | null | undefined;
  readonly allowDrops?: boolean | undefined;
  /** The exercise is a cardio exercise. */
  readonly cardio?: boolean | undefined;
  readonly timedSwitch?: boolean | undefined;
  /** The set is done already: what is put right in it says nothing of the others. */
  readonly correction?: boolean | undefined;
  readonly onSave: (values: PlannedSet, applyToFollowing: boolean) => void;
  readonly onDelete: () => void;
  readonly onClose: () => void;
}

/** Edits one planned set. It is open for as long as it is drawn. */
export function SetEditSheet(props: SetEditSheetProps) {
  const { exerciseName, setIndex, setCount, previousLabel, cardio = false, timedSwitch = false } = props;
  const draft = useSetDraft('', props.initial, cardio, props.allowDrops ?? false);
  const [applyToFollowing, setApplyToFollowing] = useState(!props.correction);
  const [confirming, setConfirming] = useState(false);
  // In a plan, empty cardio values are what marks a set as a cardio set.
  const values = cardio ? { cardio: {}, ...draft.values } : draft.values;

  return (
    <>
      <BottomSheet open title={exerciseName} onClose={props.onClose}>
        <div className="stack" data-testid="wt-set-sheet">
          <p className="wt-set-sheet__place">
            Подход {setIndex + 1} из {setCount}
            {previousLabel && ` · прошлый раз ${previousLabel}`}
          </p>
          {setIndex < setCount - 1 && (
            <SwitchRow
              title="Так же для следующих подходов"
              data-testid="wt-apply-all"
              on={applyToFollowing}
              onChange={setApplyToFollowing}
            />
          )}
          {cardio ? (
            <CardioFields value={draft.cardio} onChange={draft.setCardio} testIdPrefix="wt-cardio" />
          ) : (
            <LoadSteppers draft={draft} timedSwitch={timedSwitch} testIdPrefix="wt" valueIdSuffix="-value" />
          )}
          {draft.takesDrops && (
            <DropSetEditor main={draft.main} drops={draft.drops} onChange={draft.setDrops} testIdPrefix="wt-drop" />
          )}
          <div className="wt-set-sheet__actions">
            <Button variant="danger" size="lg" data-testid="wt-set-delete" onClick={() => setConfirming(true)}>
              Удалить подход
            </Button>
            <Button size="lg" data-testid="wt-set-save" onClick={() => props.onSave(values, applyToFollowing)}>
              Готово
            </Button>
          </div>
        </div>
      </BottomSheet>
      <ConfirmModal
        open={confirming}
        variant="danger"
        title="Удалить подход?"
        message={`Подход ${setIndex + 1} уйдёт из плана упражнения «${exerciseName}».`}
        onCancel={() => setConfirming(false)}
        onConfirm={() => {
          setConfirming(false);
          props.onDelete();
        }}
      />
    </>
  );
}
