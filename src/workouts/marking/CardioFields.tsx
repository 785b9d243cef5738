/*
 * Edits cardio metrics, with one text field for each entry of CARDIO_METRICS. The typed text stays
 * in local state, while the number read from it goes out normalized through onChange and comes
 * back as value. Where there is text but no value came back, the field's label gives way to the
 * allowed bounds.
 */
import { useState } from 'react';
import { roundTo } from '@/core/arithmetic';
import { formatDecimalComma } from '@/core/text/numbers';
import type { CardioMetrics } from '@/model/records/setPlan';
import {
  CARDIO_METRICS,
  type CardioMetric,
  type CardioMetricKey,
  normalizeCardioMetrics,
} from '@/model/workouts/sets/cardio';
import { typedNumber } from './stepperRules';
import './CardioFields.css';

interface CardioFieldsProps {
  readonly value: CardioMetrics | undefined;
  readonly onChange: (value: CardioMetrics | undefined) => void;
  readonly testIdPrefix: string;
}

/** The duration is typed in minutes and stored in seconds. */
const scaleOf = (key: CardioMetricKey) => (key === 'durationSec' ? 60 : 1);

export function CardioFields({ value, onChange, testIdPrefix }: CardioFieldsProps) {
  // Holds the fields edited since mounting. Their text wins over value from then on, so a later
  // value from outside does not show in them.
  const [typed, setTyped] = useState<Partial<Record<CardioMetricKey, string>>>({});

  // Only the edited metric is read from its text: 90 s are shown as 2 minutes, and must stay 90 s.
  function type(key: CardioMetricKey, text: string) {
    setTyped({ ...typed, [key]: text });
    const number = typedNumber(text);
    // Typing 20 as the duration gives 20 * 60 = 1200 s. Text that gives no number clears the
    // metric.
    onChange(normalizeCardioMetrics({ ...value, [key]: number === null ? undefined : number * scaleOf(key) }));
  }

  return (
    <div className="wt-cardio" data-testid={testIdPrefix}>
      {CARDIO_METRICS.map((metric) => {
        const { key, label, unit } = metric;
        // An emptied field holds '', which ?? keeps, so the old value does not spring back.
        const text = typed[key] ?? textOf(metric, value?.[key]);
        const refused = text.trim() !== '' && value?.[key] === undefined;
        return (
          <label key={key} className="wt-cardio__field">
            <span className="wt-cardio__label">{refused ? boundsText(metric) : label}</span>
            <input
              inputMode="decimal"
              autoComplete="off"
              maxLength={7}
              placeholder="—"
              aria-label={`${label}, ${unit}`}
              aria-invalid={refused || undefined}
              data-testid={`${testIdPrefix}-${key}`}
              value={text}
              onChange={(event) => type(key, event.target.value)}
            />
            <span>{unit}</span>
          </label>
        );
      })}
    </div>
  );
}

function textOf({ key, digits }: CardioMetric, value: number | undefined): string {
  return value === undefined ? '' : formatDecimalComma(roundTo(value / scaleOf(key), digits));
}

/**
 * The bounds go through the same scaling as the value, so they read in the unit that is typed.
 */
function boundsText(metric: CardioMetric): string {
  return `от ${textOf(metric, metric.min)} до ${textOf(metric, metric.max)}`;
}
