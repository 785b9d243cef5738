/*
 * Shows the sheet for entering or changing one measurement, with a guide on how to measure that
 * takes the form's place in the same dialog. The outer component owns the dialog and switches
 * between the two; the inner form owns the typed texts and the photo slots. The form is hidden,
 * not unmounted, while the guide is open, so nothing typed is lost. On submit the checked input
 * and the photo changes go to the caller together.
 */
import { Fragment, useLayoutEffect, useRef, useState } from 'react';
import { saveFailureText } from '@/body/parts/failureTexts';
import { todayLocalDate } from '@/core/dates/localDate';
import { hasFields } from '@/model/body/formFields';
import { measurementFormFromRecord, validateMeasurementForm } from '@/model/body/measurementForm';
import { MEASUREMENT_METRICS, MEASUREMENT_VIEWS, type MeasurementMetric } from '@/model/body/measurementMetrics';
import type { MeasurementPhotoChanges } from '@/model/body/measurementPhotos';
import type { MeasurementInput } from '@/model/body/measurements';
import type { BodyMeasurement } from '@/model/records/body';
import type { Gender } from '@/model/records/client';
import { Button } from '@/ui/controls/Button';
import { IconButton } from '@/ui/controls/IconButton';
import { Modal } from '@/ui/dialogs/Modal';
import { useBackGesture } from '@/ui/dialogs/useBackGesture';
import { bringIntoView } from '@/ui/forms/bringIntoView';
import { Form } from '@/ui/forms/Form';
import { FormField, FormProblem } from '@/ui/forms/FormField';
import { NumberInput } from '@/ui/forms/NumberField';
import { TextInput } from '@/ui/forms/TextInput';
import { Icon } from '@/ui/icons/Icon';
import { MeasurementGuideFigure } from './MeasurementGuideFigure';
import { MeasurementPhotoSlots } from './MeasurementPhotoSlots';
import { usePhotoSlots } from './usePhotoSlots';
import './MeasurementEntrySheet.css';

interface MeasurementEntrySheetProps {
  readonly open: boolean;
  /**
   * Without a record the sheet is titled and filled as a new measurement.
   */
  readonly editing?: BodyMeasurement | null | undefined;
  readonly gender?: Gender | null | undefined;
  /** Says who will see the photos. */
  readonly photoNote: string;
  readonly onClose: () => void;
  /** The caller stores the measurement and closes the sheet. */
  readonly onSave: (input: MeasurementInput, photoChanges: MeasurementPhotoChanges) => Promise<void>;
}

/**
 * Metrics without a side get one labelled field each in the grid of weight and trunk.
 */
const SINGLE_METRICS = MEASUREMENT_METRICS.filter(({ side }) => !side);
/**
 * Views with exactly two metrics become rows of the limb table. Its headings are fixed as right,
 * then left, so the right metric has to come first in `metrics`, or the values would be entered
 * under the wrong side.
 */
const LIMBS = MEASUREMENT_VIEWS.filter(({ metrics }) => metrics.length === 2);

/** The weight, the girths and the photos of one day. Give it a new `key` at each opening. */
export function MeasurementEntrySheet(props: MeasurementEntrySheetProps) {
  const { editing, gender, onClose } = props;
  // Kept outside the form because the title, the header button and the hidden state all depend on
  // it.
  const guide = useGuide();
  const formTitle = editing ? 'Изменить замер' : 'Новый замер';
  return (
    <Modal
      open={props.open}
      title={guide.shown ? 'Как делать замеры' : formTitle}
      closeOnBackdrop={false}
      headerStartAction={
        guide.shown ? (
          <IconButton aria-label="Назад к замеру" data-testid="measure-guide-back" onClick={guide.hide}>
            <Icon name="screenBack" size={20} />
          </IconButton>
        ) : (
          <Button variant="link" className="ms-guide-btn" data-testid="measure-guide-open" onClick={guide.show}>
            <Icon name="info" size={16} />
            Как мерить
          </Button>
        )
      }
      onClose={onClose}
    >
      {guide.shown && <MeasurementGuideFigure gender={gender} />}
      <div ref={guide.formRef} hidden={guide.shown}>
        <MeasurementEntryForm {...props} />
      </div>
    </Modal>
  );
}

/** The guide covers the form, which comes back scrolled to where it was. */
function useGuide() {
  const [shown, setShown] = useState(false);
  const formRef = useRef<HTMLDivElement>(null);
  // A ref, since remembering the position needs no render of its own.
  const formScroll = useRef(0);
  const hide = () => setShown(false);
  // While the guide is shown, the back gesture leads to the form, as the header button does.
  useBackGesture(shown, hide);
  // Form and guide share the dialog as their scroller. The guide starts at the top; on return a
  // form left at 340 pixels is set to 340 again. A layout effect runs after the swap in the DOM
  // but before painting, so no jump is seen. On mount the stored position is 0, which leaves the
  // form at its top.
  useLayoutEffect(() => {
    formRef.current?.closest('[role="dialog"]')?.scrollTo({ top: shown ? 0 : formScroll.current });
  }, [shown]);
  function show() {
    // Read before the state changes: once the form is hidden, the scroll position belongs to the
    // guide.
    formScroll.current = formRef.current?.closest('[role="dialog"]')?.scrollTop ?? 0;
    setShown(true);
  }
  return { shown, formRef, show, hide };
}

function MeasurementEntryForm({ editing, gender, photoNote, onClose, onSave }: MeasurementEntrySheetProps) {
  // The initialiser runs once per mount, so a later change of `editing` would not reach the
  // fields. This is why each opening needs its own `key`.
  const [form, setForm] = useState(() => measurementFormFromRecord(editing, todayLocalDate()));
  const slots = usePhotoSlots(editing);
  // Checked on each render, so the problems follow the typing. Whether there are photos is part of
  // the check, so adding or removing one can change the result without any field being touched.
  const check = validateMeasurementForm(form, slots.hasPhotos);
  const problems = check.ok ? {} : check.errors;

  // Draws a field for either grid. Sided metrics hide their label, because the row title and the
  // column heading already say it, but the full text with side and unit is still passed on. Values
  // are kept as typed text and turned into input by the check; a key without a value shows as
  // empty. The updater form keeps quick changes to different fields from overwriting each other.
  const numberField = ({ key, title, unit, side }: MeasurementMetric) => (
    <FormField
      key={key}
      label={side ? `${title}, ${side === 'right' ? 'правая' : 'левая'}, ${unit}` : `${title}, ${unit}`}
      hideLabel={Boolean(side)}
      problem={problems[key]}
    >
      <NumberInput
        placeholder="0,0"
        value={form.values[key] ?? ''}
        data-testid={`measure-field-${key}`}
        onChange={(text) => setForm((now) => ({ ...now, values: { ...now.values, [key]: text } }))}
      />
    </FormField>
  );

  // Saving is blocked while a photo is being compressed, since its result is not yet among the
  // changes. `changed` reports only the photos, which live outside the form's fields. If the check
  // has failed, submitting yields false and `onSave` is not called; the problems are already shown
  // at their fields.
  return (
    <Form
      testId="measure-sheet"
      submitLabel="Сохранить замер"
      submitTestId="measure-save"
      submitDisabled={slots.compressing !== null}
      changed={hasFields(slots.changes)}
      errorTestId="measure-save-error"
      failureText={(error) => saveFailureText(error, 'замер')}
      onCancel={onClose}
      onSubmit={() => check.ok && onSave(check.input, slots.changes)}
    >
      <div className="ms-form stack">
        <FormField
          label="Дата замера"
          required
          problem={problems.measuredOn}
          helperText="Заполните то, что измеряли: любое поле можно оставить пустым."
        >
          <TextInput
            type="date"
            max={todayLocalDate()}
            value={form.measuredOn}
            data-testid="measure-date"
            onChange={({ target }) => setForm({ ...form, measuredOn: target.value })}
          />
        </FormField>
        <h3>Вес и корпус</h3>
        <div className="ms-form__grid">{SINGLE_METRICS.map(numberField)}</div>
        <h3>Руки и ноги, см</h3>
        <div className="ms-form__grid">
          <span className="ms-form__column ms-form__column--first">Правая</span>
          <span className="ms-form__column">Левая</span>
          {LIMBS.map(({ id, title, metrics }) => (
            <Fragment key={id}>
              <span className="ms-form__limb">{title}</span>
              {metrics.map(numberField)}
            </Fragment>
          ))}
        </div>
        <h3>Фото — по желанию</h3>
        <MeasurementPhotoSlots slots={slots} gender={gender} />
        <p className="small muted">{photoNote}</p>
      </div>
      {slots.error && (
        <p ref={bringIntoView} className="error-text" role="alert" data-testid="measure-photo-error">
          {slots.error}
        </p>
      )}
      <FormProblem problem={problems.form} testId="measure-form-error" />
    </Form>
  );
}
