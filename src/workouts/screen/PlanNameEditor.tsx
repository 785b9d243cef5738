/*
 * Shows a session's plan name as a chip, a button or a text field. One state value decides: typed
 * is null while nothing is edited and a string, even an empty one, while the field is open. Enter
 * merely blurs the field, so it saves by the same path as leaving it.
 */
import { useState } from 'react';
import { patched } from '@/core/fields';
import { usePageLeave } from '@/core/polling/usePageLeave';
import type { Session } from '@/model/records/session';
import { useWorkoutActions } from '@/state/CoachWorkoutScope';
import { Chip } from '@/ui/controls/Chip';
import { TextInput } from '@/ui/forms/TextInput';
import { Icon } from '@/ui/icons/Icon';
import './PlanNameEditor.css';

export const PLAN_NAME_FIELD = { placeholder: 'Например, «Ноги + ягодицы»', maxLength: 80 } as const;

interface PlanNameEditorProps {
  readonly session: Session;
  readonly testIdPrefix?: string;
}

/** The name of a workout that follows no program, edited in place. */
export function PlanNameEditor({ session, testIdPrefix = 'report-plan-name' }: PlanNameEditorProps) {
  const { updateSession } = useWorkoutActions();
  const [typed, setTyped] = useState<string | null>(null);
  // A name made of spaces counts as none and brings up the chip.
  const name = session.planName?.trim();

  // Also runs through usePageLeave, when no edit may be open, hence the first test. Blank text
  // becomes undefined, which clears the name, and getting the same object back from patched means
  // there is nothing to update.
  function store() {
    if (typed === null) return;
    const renamed = patched(session, { planName: typed.trim() || undefined });
    if (renamed !== session) updateSession(renamed);
  }
  usePageLeave(store);

  // Compared with null because the chip opens the field with an empty string; a test for truth
  // would close it at once, and again whenever the user emptied it.
  if (typed !== null) {
    return (
      <TextInput
        {...PLAN_NAME_FIELD}
        autoFocus
        size="sm"
        aria-label="Название программы"
        enterKeyHint="done"
        data-testid={`${testIdPrefix}-input`}
        value={typed}
        onChange={(event) => setTyped(event.target.value)}
        onKeyDown={(event) => event.key === 'Enter' && event.currentTarget.blur()}
        onBlur={() => {
          store();
          setTyped(null);
        }}
      />
    );
  }
  if (!name) {
    return (
      <Chip size="sm" className="plan-name" data-testid={`${testIdPrefix}-add`} onClick={() => setTyped('')}>
        + Название программы
      </Chip>
    );
  }
  return (
    <button
      type="button"
      className="plan-name plan-name--given"
      aria-label={`Название программы: ${name}. Изменить`}
      data-testid={testIdPrefix}
      onClick={() => setTyped(name)}
    >
      <span className="truncate">{name}</span>
      <Icon name="edit" size={16} />
    </button>
  );
}
