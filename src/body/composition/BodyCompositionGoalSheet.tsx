/*
 * Asks for the target value of a metric and hands it to `onSave` as a number. The field keeps the
 * raw text, and at each render that text is parsed and checked against the range of the metric.
 * The outcome decides both the message under the field and whether a submit goes through. Where a
 * goal can be removed, a button for that is added.
 */
import { useState } from 'react';
import { parseDecimalInput } from '@/model/body/formFields';
import { type BodyMetric, isBodyMetricInRange, titleWithUnit } from '@/model/body/metric';
import { formatBodyGoalValue } from '@/model/goals/bodyGoalProgress';
import { goalSaveErrorText } from '@/model/goals/goalSaveErrorText';
import { Button } from '@/ui/controls/Button';
import { Modal } from '@/ui/dialogs/Modal';
import { Form } from '@/ui/forms/Form';
import { FormField } from '@/ui/forms/FormField';
import { NumberInput } from '@/ui/forms/NumberField';

interface BodyCompositionGoalSheetProps {
  readonly open: boolean;
  /** Of the body or of an exercise. */
  readonly metric: Pick<BodyMetric, 'title' | 'unit' | 'digits' | 'min' | 'max'>;
  /**
   * Null and undefined both leave the field empty, while 0 is a real value and is written into it.
   */
  readonly initialValue?: number | null | undefined;
  readonly helperText?: string | undefined;
  /** Who else sees the goal: «клиент», «тренер». */
  readonly sharedWith?: string | null | undefined;
  /** The caller closes the sheet. */
  readonly onSave: (value: number) => Promise<void>;
  /**
   * When given, the removal button appears and the form gets no `onCancel`; the sheet can then
   * still be left through the `onClose` of the dialog.
   */
  readonly onRemove?: (() => void) | undefined;
  readonly onClose: () => void;
}

/** The target value of one metric. Give it a new `key` at each opening. */
export function BodyCompositionGoalSheet(props: BodyCompositionGoalSheetProps) {
  const { metric, initialValue = null, sharedWith, onSave, onRemove, onClose } = props;
  // Formats with the digits of the metric but without its unit, because the result also fills the
  // input, whose text has to be readable for parseDecimalInput.
  const bare = (value: number) => formatBodyGoalValue({ digits: metric.digits, unit: '' }, value);
  // The text is set from `initialValue` at mount alone; a later change of that prop does not reach
  // the field.
  const [text, setText] = useState(initialValue === null ? '' : bare(initialValue));
  const value = parseDecimalInput(text);
  // Also narrows `value` to a number for `onSave`, so the submit handler must keep testing
  // `isValid` first.
  const isValid = isBodyMetricInRange(metric, value);
  // Worked out even for a good value, but shown only when `isValid` is false. An undefined value
  // asks for a goal, and another bad one gets the limits: with min 3 and max 60 the message names
  // 3 bare and 60 with its unit.
  const problem =
    value === undefined
      ? 'Впишите цель'
      : `Цель — число от ${bare(metric.min)} до ${formatBodyGoalValue(metric, metric.max)}`;
  return (
    <Modal open={props.open} title={`Цель · ${metric.title}`} onClose={onClose}>
      <Form
        testId="bodycomp-goal-sheet"
        submitLabel="Сохранить цель"
        submitTestId="bodycomp-goal-save"
        errorTestId="bodycomp-goal-save-error"
        failureText={(error) => goalSaveErrorText(error, 'сохранена')}
        onCancel={onRemove ? undefined : onClose}
        onSubmit={() => isValid && onSave(value)}
      >
        <p className="small muted">
          {sharedWith ? `Цель видят вы и ${sharedWith}: на графике — пунктиром.` : 'Цель на графике — пунктиром.'}{' '}
          Нажмите на пунктир, чтобы её изменить.
        </p>
        <FormField
          label={titleWithUnit('Цель', metric.unit)}
          problem={!isValid && problem}
          helperText={props.helperText}
        >
          <NumberInput
            size="lg"
            placeholder={metric.digits > 0 ? '0,0' : '0'}
            value={text}
            data-testid="bodycomp-goal-input"
            onChange={setText}
          />
        </FormField>
        {onRemove && (
          <Button variant="danger" data-testid="bodycomp-goal-remove" onClick={() => onRemove()}>
            Убрать цель
          </Button>
        )}
      </Form>
    </Modal>
  );
}
