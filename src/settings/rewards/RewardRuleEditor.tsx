/*
 * Edits one reward rule, or creates one, as a form kept in local state until it is saved. Every
 * render checks the form against the other rules of the same kind, and that single result feeds
 * both the messages beside the fields and the guard in `save`. Saving writes to the store and then
 * tells the parent; removing only passes the rule's id up, so the parent decides how to go on.
 */
import { useState } from 'react';
import type { RewardRule, RewardRuleKind } from '@/model/records/reward';
import { REWARD_PLACES } from '@/model/rewards/rewardRecords';
import { checkRewardRule, isPlaceKind, rewardRuleForm } from '@/model/rewards/rewardRuleForm';
import { useAppActions, useAppSelector } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { Chip } from '@/ui/controls/Chip';
import { Form } from '@/ui/forms/Form';
import { FormField, FormProblem } from '@/ui/forms/FormField';
import { TextInput } from '@/ui/forms/TextInput';

const REWARD_CHOICES = [
  ['gift', 'Подарочная тренировка'],
  ['discount', 'Скидка на блок'],
] as const;

interface RewardRuleEditorProps {
  readonly kind: RewardRuleKind;
  /**
   * Null stands for a new rule; it also hides the remove button.
   */
  readonly rule: RewardRule | null;
  readonly onSaved: () => void;
  readonly onRemove: (ruleId: string) => void;
}

export function RewardRuleEditor({ kind, rule, onSaved, onRemove }: RewardRuleEditorProps) {
  const { saveRewardRule } = useAppActions();
  // The edited rule is left out so that it is not compared with itself. With rules a and b of this
  // kind, editing a leaves only b; for a new rule `rule?.id` is undefined and both stay.
  const others = useAppSelector((state) => state.rewardRules).filter(
    (other) => other.kind === kind && other.id !== rule?.id,
  );
  // The initializer runs once per mount, so a different `rule` passed later would not refill the
  // form. `RewardsTab` gives the editor a `key` for this reason.
  const [form, setForm] = useState(() => rewardRuleForm(kind, rule, others));
  const check = checkRewardRule(form, others);
  // Yields the message only when the failed check names this very field, and false otherwise, so
  // one check result never marks both fields.
  const problemOf = (field: 'threshold' | 'percent') => !check.ok && check.field === field && check.error;

  // Everything but digits is removed while typing: "15%" becomes "15", and "2.5" becomes "25". The
  // form keeps the text as a string, so the field can also stand empty.
  const digitsInput = (field: 'threshold' | 'percent') => (
    <TextInput
      inputMode="numeric"
      autoComplete="off"
      value={form[field]}
      data-testid={`reward-${field}`}
      onChange={({ target }) => setForm({ ...form, [field]: target.value.replace(/\D/g, '') })}
    />
  );

  // Spreading the old rule first keeps its id and whatever the form does not cover, while the
  // checked values win. For a new rule the spread of null adds nothing, so `check.value` alone is
  // saved.
  function save() {
    if (!check.ok) return;
    saveRewardRule({ ...rule, ...check.value });
    onSaved();
  }

  return (
    <div className="stack stack--tight">
      <Form inline submitLabel="Сохранить" submitTestId="reward-save" onSubmit={save}>
        {kind === 'points' && (
          <FormField label="Сколько часов" problem={problemOf('threshold')}>
            {digitsInput('threshold')}
          </FormField>
        )}
        {isPlaceKind(kind) && (
          <fieldset className="form-field">
            <legend className="form-field__label">Место</legend>
            <div className="form-row">
              {REWARD_PLACES.map((place) => (
                <Chip
                  key={place}
                  active={form.threshold === String(place)}
                  data-testid={`reward-place-${place}`}
                  onClick={() => setForm({ ...form, threshold: String(place) })}
                >
                  {place} место
                </Chip>
              ))}
            </div>
            <FormProblem problem={problemOf('threshold')} />
          </fieldset>
        )}
        <fieldset className="row row--wrap" aria-label="Награда">
          {REWARD_CHOICES.map(([reward, label]) => (
            <Chip
              key={reward}
              active={form.reward === reward}
              data-testid={`reward-type-${reward}`}
              onClick={() => setForm({ ...form, reward })}
            >
              {label}
            </Chip>
          ))}
        </fieldset>
        {form.reward === 'discount' && (
          <FormField label="Скидка, %" problem={problemOf('percent')}>
            {digitsInput('percent')}
          </FormField>
        )}
      </Form>
      {rule && (
        <Button variant="ghost" data-testid="reward-remove" onClick={() => onRemove(rule.id)}>
          Удалить
        </Button>
      )}
    </div>
  );
}
