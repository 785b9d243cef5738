import type { ReactNode } from 'react';
import { ListRow, type ListRowProps, RowText } from './ListRow';
import './SwitchRow.css';

const SWITCH_WORDS = { onOff: ['Выкл', 'Вкл'], yesNo: ['Нет', 'Да'] } as const;
type SwitchWords = keyof typeof SWITCH_WORDS;

interface SwitchRowProps
  extends Pick<ListRowProps, 'leading' | 'disabled' | 'className' | 'data-testid' | 'data-usage'> {
  readonly title: ReactNode;
  readonly note?: ReactNode;
  readonly on: boolean;
  readonly onChange: (on: boolean) => void;
  readonly words?: SwitchWords | undefined;
  readonly switchTestId?: string | undefined;
}

/** A setting that is on or off. The whole row is the target. */
export function SwitchRow({ title, note, on, onChange, words, switchTestId, ...row }: SwitchRowProps) {
  return (
    <ListRow
      {...row}
      whole
      aria-pressed={on}
      onClick={() => onChange(!on)}
      trailing={<SwitchMark on={on} words={words} testId={switchTestId} />}
    >
      <RowText title={title} note={note} />
    </ListRow>
  );
}

interface SwitchMarkProps {
  readonly on: boolean;
  readonly words?: SwitchWords | undefined;
  readonly testId?: string | undefined;
}

/** The drawing of a switch, for a button that reports the state itself. It says the state in a word too. */
export function SwitchMark({ on, words = 'onOff', testId }: SwitchMarkProps) {
  return (
    <span className={on ? 'switch switch--on' : 'switch'} aria-hidden="true" data-testid={testId}>
      {SWITCH_WORDS[words][on ? 1 : 0]}
    </span>
  );
}
