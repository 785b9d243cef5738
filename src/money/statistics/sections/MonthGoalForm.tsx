/*
 * Edits one month's money goal as free text. Only the text is state: the number and the problem
 * message are worked out from it on each render, so they can't drift apart. Saving hands the
 * number to `onSave`, and the remove button hands it null. Closing and storing are left to the
 * caller.
 */
import { useState } from 'react';
import { formatNumberRu } from '@/core/text/numbers';
import { MAX_MONTH_GOAL } from '@/model/goals/monthGoals';
import { formatRubles } from '@/model/money/amounts';
import type { Money } from '@/model/records/values';
import { Button } from '@/ui/controls/Button';
import { Form } from '@/ui/forms/Form';
import { FormField } from '@/ui/forms/FormField';
import { TextInput } from '@/ui/forms/TextInput';

interface MonthGoalFormProps {
  readonly goal: Money | null;
  readonly hint: string | null;
  /** Null removes the goal. */
  readonly onSave: (amount: Money | null) => void;
}

export function MonthGoalForm({ goal, hint, onSave }: MonthGoalFormProps) {
  // The goal is read only when the form mounts, so a later change of the prop doesn't overwrite
  // what is being typed.
  const [text, setText] = useState(goal === null ? '' : formatNumberRu(goal));
  // People group thousands with a space, a point or a comma, and a goal has no kopecks.
  const amount = Number(text.replace(/\D/g, ''));
  return (
    <Form submitLabel="Сохранить цель" submitTestId="stats-goal-save" onSubmit={() => onSave(amount)}>
      <p className="small muted">
        Цель видите только вы: в «Статистике» — сколько осталось и сколько продлений её закрывают.
      </p>
      <FormField label="Получить за месяц, ₽" helperText={hint} problem={goalProblem(text, amount)}>
        <TextInput
          size="lg"
          inputMode="numeric"
          autoComplete="off"
          autoFocus
          maxLength={16}
          data-testid="stats-goal-input"
          value={text}
          onChange={({ target }) => setText(target.value)}
        />
      </FormField>
      {goal !== null && (
        <Button variant="ghost" data-testid="stats-goal-remove" onClick={() => onSave(null)}>
          Убрать цель
        </Button>
      )}
    </Form>
  );
}

function goalProblem(text: string, amount: number): string | null {
  // Empty text is checked first because it also gives the amount 0, and would otherwise get the
  // message about zero.
  if (text.trim() === '') return 'Укажите сумму.';
  // Text without a single digit, such as "abc", strips down to nothing and `Number('')` is 0, so
  // it ends here as well.
  if (amount === 0) return 'Сумма больше нуля.';
  // The limit itself is accepted; only a greater amount is refused.
  return amount > MAX_MONTH_GOAL ? `Не больше ${formatRubles(MAX_MONTH_GOAL)}.` : null;
}
