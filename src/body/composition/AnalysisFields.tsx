/*
 * Shows the inputs for one body analysis: date, device, a number for each whole-body metric, and a
 * foldable group for parts of the body. The values live as text in the draft of the form that is
 * passed in, and each change goes back through edit with the field's key and a function returning
 * the changed part. Fields listed as missing get a mark and a hint, and problems put an error
 * beside their field. The only state held here is whether the segment group was unfolded.
 */
import { useState } from 'react';
import { todayLocalDate } from '@/core/dates/localDate';
import { type AnalysisField, DEVICE_MAX_LENGTH } from '@/model/body/analysisForm';
import { BODY_COMPOSITION_METRICS } from '@/model/body/compositionMetrics';
import type { FormErrors } from '@/model/body/formFields';
import { titleWithUnit } from '@/model/body/metric';
import { BODY_SEGMENT_METRICS } from '@/model/body/segments';
import { RowChevron } from '@/ui/controls/ListRow';
import { FormField } from '@/ui/forms/FormField';
import { NumberInput } from '@/ui/forms/NumberField';
import { TextInput } from '@/ui/forms/TextInput';
import type { AnalysisForm } from './useAnalysisForm';
import './AnalysisFields.css';

interface AnalysisFieldsProps {
  readonly form: AnalysisForm;
  /**
   * Looked up by the same keys that edit receives, so an error appears beside the input that
   * changes it.
   */
  readonly problems: FormErrors<AnalysisField>;
}

const MISSING = 'bc-form__field--missing';

export function AnalysisFields({ form, problems }: AnalysisFieldsProps) {
  const { draft, missing, edit } = form;
  // An unread date asks the user to check the day, whereas an unread metric asks for the number to
  // be typed in.
  const isDateMissing = missing.includes('measuredOn');
  return (
    <>
      <div className="bc-form__grid">
        <FormField
          label="Дата анализа"
          required
          className={isDateMissing ? MISSING : undefined}
          problem={problems.measuredOn}
          helperText={isDateMissing && 'Дата не распознана — проверьте день анализа'}
        >
          <TextInput
            type="date"
            max={todayLocalDate()}
            value={draft.measuredOn}
            data-testid="bodycomp-date"
            onChange={({ target: { value } }) => edit('measuredOn', () => ({ measuredOn: value }))}
          />
        </FormField>
        <FormField label="Прибор" problem={problems.device} helperText="Например: InBody 770">
          <TextInput
            maxLength={DEVICE_MAX_LENGTH}
            value={draft.device}
            data-testid="bodycomp-device"
            onChange={({ target: { value } }) => edit('device', () => ({ device: value }))}
          />
        </FormField>
        {BODY_COMPOSITION_METRICS.map(({ key, title, unit, digits }) => {
          // The key ties together the mark, the hint, the error and the draft value of one metric,
          // so a metric added to the list gets all of them without further code here.
          const isMissing = missing.includes(key);
          // A metric with no entry in the draft shows as an empty string. On a change the updater
          // copies the current values before replacing one; returning the new key alone would
          // leave the other metrics out of the result.
          return (
            <div key={key} className="bc-form__cell" data-testid={isMissing ? `bodycomp-missing-${key}` : undefined}>
              <FormField
                label={titleWithUnit(title, unit)}
                className={isMissing ? MISSING : undefined}
                problem={problems[key]}
                helperText={isMissing && 'Не распознан — впишите из отчёта'}
              >
                <NumberInput
                  placeholder={digits > 0 ? '0,0' : '0'}
                  value={draft.values[key] ?? ''}
                  data-testid={`bodycomp-field-${key}`}
                  onChange={(text) => edit(key, ({ values }) => ({ values: { ...values, [key]: text } }))}
                />
              </FormField>
            </div>
          );
        })}
      </div>
      <SegmentFields form={form} problems={problems} />
    </>
  );
}

/** Folded away only while it is empty, so that no value is saved unseen. */
function SegmentFields({ form: { draft, edit }, problems }: AnalysisFieldsProps) {
  // Set by the button and also when a segment input gets focus. Without the focus part, clearing
  // the only filled segment would fold the group and remove the input while the user is still
  // typing in it.
  const [unfolded, setUnfolded] = useState(false);
  // Any non-empty text keeps the group open, even '0', because the draft holds strings. A draft
  // without segments counts as empty.
  const open = unfolded || Object.values(draft.segments ?? {}).some(Boolean);
  // The button negates open, not unfolded. With a filled segment, a click therefore sets unfolded
  // to false while the group stays open; a later focus on one of its inputs sets it to true again.
  return (
    <div className="stack">
      <button
        type="button"
        className="bc-form__fold"
        aria-expanded={open}
        data-testid="bodycomp-segments-fold"
        onClick={() => setUnfolded(!open)}
      >
        По частям тела · необязательно
        <RowChevron open={open} />
      </button>
      {open && (
        <>
          <p className="small muted">
            Килограммы из листа: безжировая масса и жир. Проценты относительно нормы сюда не вносят.
          </p>
          <div className="bc-form__segments">
            {BODY_SEGMENT_METRICS.map(({ key, title }) => (
              <FormField key={key} label={`${title}, кг`} problem={problems[key]}>
                <NumberInput
                  placeholder="0,00"
                  value={draft.segments?.[key] ?? ''}
                  data-testid={`bodycomp-field-${key}`}
                  onFocus={() => setUnfolded(true)}
                  onChange={(text) => edit(key, ({ segments }) => ({ segments: { ...segments, [key]: text } }))}
                />
              </FormField>
            ))}
          </div>
        </>
      )}
    </div>
  );
}
