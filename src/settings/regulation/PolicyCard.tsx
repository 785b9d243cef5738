/*
 * Provides the building blocks of the regulation screens: a titled card, a row with a hint under
 * it, a labelled value and a choice among buttons. They hold no state; what they show comes in
 * through props, and a choice goes back to the caller through onChange.
 */
import type { ReactNode } from 'react';
import { Card } from '@/ui/controls/Card';
import { ToggleOption } from '@/ui/controls/ToggleOption';
import type { IconName } from '@/ui/icons/iconSet';
import { ProfileRowIcon, type RowIconTone } from '@/ui/layout/ProfileRowIcon';
import { ActionHint } from '@/ui/notices/ActionHint';
import './PolicyCard.css';

interface PolicyCardProps {
  readonly icon: IconName;
  readonly tone: RowIconTone;
  readonly title: string;
  readonly summary: string;
  /**
   * Spelling out undefined lets a caller pass on a value it may not have. Without a note no
   * paragraph is rendered, so no gap is left above the children.
   */
  readonly note?: string | undefined;
  readonly testId?: string | undefined;
  readonly children: ReactNode;
}

export function PolicyCard({ icon, tone, title, summary, note, testId, children }: PolicyCardProps) {
  return (
    <Card variant="section" data-testid={testId}>
      <div className="policy-card__head">
        <ProfileRowIcon name={icon} tone={tone} />
        <div className="grow">
          <h3>{title}</h3>
          <p className="small muted">{summary}</p>
        </div>
      </div>
      {note && <p className="small muted">{note}</p>}
      {children}
    </Card>
  );
}

interface PolicyRowProps {
  readonly hint: string;
  readonly hintTestId: string;
  readonly children: ReactNode;
}

/**
 * The hint follows the children in the markup, so it is also read after them.
 */
export function PolicyRow({ hint, hintTestId, children }: PolicyRowProps) {
  return (
    <div className="policy-row">
      {children}
      <ActionHint text={hint} testId={hintTestId} />
    </div>
  );
}

export function PolicyValue({ label, value }: { readonly label: string; readonly value: string }) {
  return (
    <div>
      <p className="policy-label">{label}</p>
      <b>{value}</b>
    </div>
  );
}

interface PolicyChoiceProps<Value> {
  readonly label: string;
  readonly note?: string | undefined;
  readonly size?: 'sm' | 'md' | undefined;
  /**
   * The label doubles as the React key, so labels within one choice must differ.
   */
  readonly options: readonly { readonly value: Value; readonly label: string; readonly testId?: string }[];
  /**
   * NoInfer makes the options alone decide the type. With options 6 and 12, a value of 7 is a
   * compile error instead of quietly widening the type.
   */
  readonly value: NoInfer<Value>;
  readonly onChange: (value: NoInfer<Value>) => void;
}

/** One of several, all in sight. */
export function PolicyChoice<const Value>({
  label,
  note,
  size = 'sm',
  options,
  value,
  onChange,
}: PolicyChoiceProps<Value>) {
  // Options are matched with ===, so values should be primitives or the very same objects. If none
  // matches, no button is selected. Pressing the selected one still calls onChange. The fieldset
  // and legend tie the buttons to their label for screen readers.
  return (
    <fieldset className="stack stack--tight">
      <legend className="policy-label">{label}</legend>
      <div className="row row--wrap">
        {options.map((option) => (
          <ToggleOption
            key={option.label}
            size={size}
            selected={option.value === value}
            data-testid={option.testId}
            onClick={() => onChange(option.value)}
          >
            {option.label}
          </ToggleOption>
        ))}
      </div>
      {note && <p className="small muted">{note}</p>}
    </fieldset>
  );
}
