import type { ReactNode } from 'react';
import { useStateOf } from '@/core/useStateOf';
import type { SetPanelValues } from '@/model/workouts/console/consoleEdits';
import { classNames } from '@/ui/classNames';
import { Button } from '@/ui/controls/Button';
import { IconButton } from '@/ui/controls/IconButton';
import { ConfirmModal } from '@/ui/dialogs/ConfirmModal';
import { Icon } from '@/ui/icons/Icon';
import './PanelButtons.css';

type OnValues = (values: SetPanelValues) => void;

export interface PanelButtonsOptions {
  /** Names the set that is entered. For another one the panel begins anew. */
  readonly setKey: string;
  /** Of the exercise. */
  readonly name: string;
  /** The set to do now, a planned set further ahead, or a set that is done. */
  readonly mode: 'next' | 'plan' | 'edit';
  readonly onSubmit: OnValues;
  readonly onDelete?: (() => void) | undefined;
  /** What to ask before deleting. Null: a set that is not done yet is deleted without asking. */
  readonly deleteMessage?: string | null | undefined;
  /** In `plan` mode only. */
  readonly secondary?: { readonly label: string; readonly testId: string; readonly onClick: OnValues } | undefined;
  /** In `next` mode only. */
  readonly onSavePlan?: OnValues | undefined;
}

interface PanelButtonsProps extends PanelButtonsOptions {
  readonly values: SetPanelValues;
  /** The plan holds these very numbers, since the coach has put them there. */
  readonly saved: boolean;
  /** Stands before the main button. */
  readonly children: ReactNode;
}

const SUBMIT = {
  next: { label: 'Подход выполнен', testId: 'wt-set-done' },
  plan: { label: 'Сохранить план', testId: 'wt-plan-save' },
  edit: { label: 'Сохранить', testId: 'wt-panel-save' },
} as const;

export function PanelButtons(props: PanelButtonsProps) {
  const { setKey, name, mode, values, saved, onSubmit, onDelete, deleteMessage, secondary, onSavePlan, children } =
    props;
  const [confirming, setConfirming] = useStateOf(setKey, false);
  const askToDelete = () => (mode !== 'edit' && deleteMessage === null ? onDelete?.() : setConfirming(true));

  return (
    <>
      {mode === 'plan' && secondary && (
        <Button variant="secondary" data-testid={secondary.testId} onClick={() => secondary.onClick(values)}>
          {secondary.label}
        </Button>
      )}
      {/* The buttons stay for the next set: a key that is held must not press them for that one too. */}
      <fieldset className="wt-buttons" onKeyDown={(event) => event.repeat && event.preventDefault()}>
        {onDelete && mode === 'edit' && (
          <Button variant="danger" size="lg" data-testid="wt-panel-delete" onClick={askToDelete}>
            Удалить подход
          </Button>
        )}
        {onDelete && mode !== 'edit' && (
          <IconButton
            className="wt-buttons__delete"
            aria-label="Удалить подход"
            data-testid="wt-panel-delete-plan"
            onClick={askToDelete}
          >
            <Icon name="trash" size={20} />
          </IconButton>
        )}
        {children}
        <Button
          size="lg"
          className="wt-buttons__main"
          data-testid={SUBMIT[mode].testId}
          onClick={() => onSubmit(values)}
        >
          {mode === 'next' && <Icon name="check" size={20} />}
          {SUBMIT[mode].label}
        </Button>
        {mode === 'next' && onSavePlan && (
          <IconButton
            size="lg"
            className={classNames(saved && 'wt-buttons__saved')}
            aria-label={saved ? 'Цифры подхода сохранены' : 'Сохранить цифры подхода'}
            data-testid="wt-panel-save-plan"
            onClick={() => onSavePlan(values)}
          >
            <Icon name={saved ? 'check' : 'save'} size={20} />
          </IconButton>
        )}
      </fieldset>
      <ConfirmModal
        open={confirming}
        variant="danger"
        title="Удалить подход?"
        message={deleteMessage ?? `Сделанный подход упражнения «${name}» уйдёт из тренировки.`}
        onCancel={() => setConfirming(false)}
        onConfirm={() => {
          setConfirming(false);
          onDelete?.();
        }}
      />
    </>
  );
}
