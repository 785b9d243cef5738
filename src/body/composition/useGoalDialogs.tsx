import type { ComponentProps } from 'react';
import { ConfirmModal } from '@/ui/dialogs/ConfirmModal';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { BodyCompositionGoalSheet } from './BodyCompositionGoalSheet';

/** `self` is the coach in his own workouts, whose goals nobody else sees. */
export type GoalRole = 'coach' | 'client' | 'self';

interface GoalDialogsInput extends Pick<ComponentProps<typeof BodyCompositionGoalSheet>, 'metric' | 'helperText'> {
  readonly role: GoalRole;
  /** What the goal is set for: a metric or an exercise. */
  readonly name: string;
  readonly goal: { readonly value: number; readonly text: string } | null | undefined;
  readonly onSave: ((value: number) => unknown) | null | undefined;
  readonly onRemove: (() => unknown) | null | undefined;
}

const AUDIENCES = {
  coach: { sharedWith: 'клиент', where: 'у вас и у клиента' },
  client: { sharedWith: 'тренер', where: 'у вас и у тренера' },
  self: { sharedWith: null, where: 'из личной истории' },
} as const;

/** The sheet of a goal and the question before its removal. Nothing opens where the goal can't be saved. */
export function useGoalDialogs({ role, name, metric, helperText, goal, onSave, onRemove }: GoalDialogsInput) {
  const sheet = useRecordSheet<true>();
  const removal = useRecordSheet<true>();
  const { sharedWith, where } = AUDIENCES[role];

  function askToRemove() {
    sheet.close();
    removal.show(true);
  }

  const dialogs = onSave && (
    <>
      <BodyCompositionGoalSheet
        key={sheet.key}
        open={sheet.open}
        metric={metric}
        initialValue={goal?.value}
        helperText={helperText}
        sharedWith={sharedWith}
        onSave={async (value) => {
          // Set anew, a reached goal would have to be reached again.
          if (value !== goal?.value) await onSave(value);
          sheet.close();
        }}
        onRemove={goal && onRemove ? askToRemove : undefined}
        onClose={sheet.close}
      />
      <ConfirmModal
        open={removal.open && Boolean(goal)}
        title="Убрать цель"
        message={`Цель «${name}» — ${goal?.text} — исчезнет ${where}. Поставить её можно заново.`}
        confirmLabel="Убрать цель"
        variant="danger"
        onCancel={removal.close}
        onConfirm={() => {
          removal.close();
          onRemove?.();
        }}
      />
    </>
  );
  return { dialogs, openGoal: onSave ? () => sheet.show(true) : undefined };
}
