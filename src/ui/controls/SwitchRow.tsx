import type { ReactNode } from 'react';
import { ListRow, type ListRowProps, RowText } from './ListRow';
import './SwitchRow.css';

interface SwitchRowProps
  extends Pick<ListRowProps, 'leading' | 'disabled' | 'className' | 'data-testid' | 'data-usage'> {
  readonly title: ReactNode;
  readonly note?: ReactNode;
  readonly on: boolean;
  readonly onChange: (on: boolean) => void;
  readonly switchTestId?: string | undefined;
}

/** A setting that is on or off. The whole row is the target. */
export function SwitchRow({ title, note, on, onChange, switchTestId, ...row }: SwitchRowProps) {
  return (
    <ListRow
      {...row}
      aria-pressed={on}
      onClick={() => onChange(!on)}
      trailing={<SwitchMark on={on} testId={switchTestId} />}
    >
      <RowText title={title} note={note} />
    </ListRow>
  );
}

/** The drawing of a switch, for a button that reports the state itself. It says the state in a word too. */
export function SwitchMark({ on, testId }: { readonly on: boolean; readonly testId?: string | undefined }) {
  return (
    <span className={on ? 'switch switch--on' : 'switch'} aria-hidden="true" data-testid={testId}>
      {on ? 'Вкл' : 'Выкл'}
    </span>
  );
}
