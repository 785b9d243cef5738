/*
 * Draws a settings row and, when a hint is given, its explanation beside it; the hint is a sibling
 * of the row, so pressing it does not run the row's action.
 */
import { ListRow, RowText } from '@/ui/controls/ListRow';
import type { IconName } from '@/ui/icons/iconSet';
import { ProfileRowIcon, type RowIconTone } from '@/ui/layout/ProfileRowIcon';
import { ActionHint } from '@/ui/notices/ActionHint';
import './DataRow.css';

/**
 * ErasingRow takes these fields too, except tone and danger, which it sets itself, so a required
 * field added here must be given there as well.
 */
export interface DataRowLook {
  readonly title: string;
  readonly note: string;
  readonly icon: IconName;
  readonly tone: RowIconTone;
  readonly danger?: boolean;
  readonly testId: string;
  readonly hint?: string;
  readonly hintTestId?: string;
}

/** A tool of the group «Данные и аккаунт», with the «i» that tells what it will do. */
export function DataRow({ onClick, ...look }: DataRowLook & { readonly onClick: () => void }) {
  // The click event is dropped, so handlers are called with no arguments.
  return (
    <div className="data-row">
      <ListRow
        className={look.danger ? 'list-row--danger' : undefined}
        leading={<ProfileRowIcon name={look.icon} tone={look.tone} />}
        data-testid={look.testId}
        onClick={() => onClick()}
      >
        <RowText title={look.title} note={look.note} />
      </ListRow>
      {look.hint && <ActionHint text={look.hint} label={`Что делает «${look.title}»`} testId={look.hintTestId} />}
    </div>
  );
}
