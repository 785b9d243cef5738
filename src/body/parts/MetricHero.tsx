/*
 * Shows one metric as a headline with its value, a line of pills and whatever the caller puts
 * below. TonePill is the companion for that line: it turns a tone from the model into a badge
 * colour, so callers pass tones and needn't know the badge variants.
 */
import type { ReactNode, Ref } from 'react';
import type { MetricDelta } from '@/model/body/metric';
import type { NormTone } from '@/model/body/norms';
import { Badge } from '@/ui/controls/Badge';
import './MetricHero.css';

interface MetricHeroProps {
  readonly ref?: Ref<HTMLElement> | undefined;
  readonly label: string;
  /** Null is drawn as a dash. */
  readonly value: string | null;
  /**
   * Left out when it is empty or when the value is null, so the dash stands without a unit.
   */
  readonly unit: string;
  /** The changes of the value. */
  readonly pills: ReactNode;
  /** The value takes it with «-value». */
  readonly testId: string;
  readonly children: ReactNode;
}

/** The chosen metric of a screen, large, above its chart. */
export function MetricHero({ ref, label, value, unit, pills, testId, children }: MetricHeroProps) {
  return (
    <section ref={ref} className="metric-hero stack" data-testid={testId}>
      <div>
        <h3 className="metric-hero__label">{label}</h3>
        <p className="metric-hero__value" data-testid={`${testId}-value`}>
          {value ?? '—'}
          {value !== null && unit && <small> {unit}</small>}
        </p>
        <div className="metric-hero__pills">{pills}</div>
      </div>
      {children}
    </section>
  );
}

/**
 * Has to cover the tones of both NormTone and MetricDelta, since TonePill looks either up here; a
 * new tone needs an entry.
 */
const TONE_VARIANTS = { good: 'success', warn: 'warning', bad: 'danger', neutral: 'neutral' } as const;

interface TonePillProps {
  readonly tone?: NormTone | MetricDelta['tone'] | undefined;
  readonly testId?: string | undefined;
  readonly children: ReactNode;
}

export function TonePill({ tone = 'neutral', testId, children }: TonePillProps) {
  return (
    <Badge variant={TONE_VARIANTS[tone]} testId={testId}>
      {children}
    </Badge>
  );
}
