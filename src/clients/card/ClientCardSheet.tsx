/*
 * Assembles the client card from its header, marks, figures, quick actions and foldable sections
 * inside one dialog. The upper part is drawn at once; the lower part starts as a placeholder and
 * is filled in by a deferred render, so opening the sheet doesn't wait for the sections. Which
 * sections are open is kept here and shared through a context, and whether the client has an
 * account is loaded here for both the badge and the invitation.
 */
import { memo, useDeferredValue, useState } from 'react';
import { InviteSheet } from '@/clients/invites/InviteSheet';
import { useLoaded } from '@/core/loading/useLoaded';
import type { Client } from '@/model/records/client';
import { useAppActions } from '@/state/store/storeHooks';
import { Badge } from '@/ui/controls/Badge';
import { IconButton } from '@/ui/controls/IconButton';
import { Modal } from '@/ui/dialogs/Modal';
import { Icon } from '@/ui/icons/Icon';
import { AddSessionAction } from './AddSessionAction';
import { ClientCardHeader } from './ClientCardHeader';
import { ClientFigures } from './ClientFigures';
import { ClientLeaveActions } from './ClientLeaveActions';
import { HealthMark, JoinedMark } from './ClientMarks';
import { ClientQuickAction } from './ClientQuickAction';
import { CardFoldsContext, INITIAL_FOLDS } from './cardFolds';
import { CARD_SECTIONS } from './cardSections';
import { IssueBlockAction } from './IssueBlockAction';
import { CardWorkoutsProvider } from './workouts/CardWorkouts';
import './ClientCardSheet.css';

/**
 * `onClose` has a second use: it is also called once the client has been archived from the actions
 * at the bottom, so archiving closes the card.
 */
interface ClientCardSheetProps {
  readonly open: boolean;
  readonly client: Client;
  readonly onEdit: () => void;
  readonly onAddNote: () => void;
  readonly onOpenReport: (sessionId: string) => void;
  readonly onClose: () => void;
}

/** All that the coach knows and does about one client, on one scrolling sheet. */
export function ClientCardSheet({ open, client, onEdit, onAddNote, onOpenReport, onClose }: ClientCardSheetProps) {
  // The invitation is drawn only while the card is open as well, so it can't stay on the screen
  // after the card has gone.
  const [inviting, setInviting] = useState(false);
  // The whole pair of value and setter goes into the context, so a section can both read and
  // change the folds. It is held above the element keyed by client id, so it survives when the
  // same sheet switches to another client.
  const folds = useState(INITIAL_FOLDS);
  const accountIds = useLoaded(useAppActions().loadAccountClientIds, client.mergedIds?.length).value;
  // Comparing with `true` turns the undefined of an unfinished load into false, so until the ids
  // arrive the client counts as having no account, both for the badge and for the invitation.
  const hasAccount = accountIds?.has(client.id) === true;
  // An archived client's card loses the edit button and the quick actions, while the figures, the
  // sections and the actions at the bottom remain.
  const archived = client.status === 'archived';
  return (
    <Modal
      open={open}
      title={client.name}
      showTitle={false}
      size="wide"
      headerStartAction={<AccountBadge hasAccount={hasAccount} />}
      headerAction={
        !archived && (
          <IconButton
            aria-label="Редактировать клиента"
            data-testid="client-edit-btn"
            data-usage="tap:client.edit"
            onClick={onEdit}
          >
            <Icon name="edit" size={20} />
          </IconButton>
        )
      }
      onClose={onClose}
    >
      <div key={client.id} className="client-card stack" data-testid="client-card">
        <ClientCardHeader client={client} />
        <JoinedMark client={client} />
        <HealthMark client={client} />
        <ClientFigures client={client} />
        {!archived && (
          <div className="client-card__quick-actions">
            <AddSessionAction clientId={client.id} />
            <IssueBlockAction clientId={client.id} />
            <ClientQuickAction
              icon="notes"
              tone="warning"
              label="Заметка"
              testId="view-add-note-btn"
              onClick={onAddNote}
            />
            <ClientQuickAction
              icon="link"
              tone="primary"
              label="Пригласить"
              testId="client-invite-btn"
              onClick={() => setInviting(true)}
            />
          </div>
        )}
        <CardFoldsContext value={folds}>
          <LowerCard client={client} onOpenReport={onOpenReport} onClose={onClose} />
        </CardFoldsContext>
      </div>
      <InviteSheet
        open={open && inviting}
        target={{ clientId: client.id, clientName: client.name, hasAccount }}
        onClose={() => setInviting(false)}
      />
    </Modal>
  );
}

/** Drawn right after the sheet is in sight: all of it lies below the edge of a phone. */
const LowerCard = memo(function LowerCard({
  client,
  onOpenReport,
  onClose,
}: Pick<ClientCardSheetProps, 'client' | 'onOpenReport' | 'onClose'>) {
  // The second argument is the value for the first render, so that one draws the placeholder;
  // React then renders again in the background with `true`. The keyed element around it is
  // remounted for another client, which goes through both steps again. `memo` spares the sections
  // a redraw when the card's own state changes, such as on opening the invitation, as long as the
  // three props stay the same.
  if (!useDeferredValue(true, false)) return <div className="client-card__rest" />;
  return (
    <CardWorkoutsProvider client={client} onOpenReport={onOpenReport}>
      {Object.entries(CARD_SECTIONS).map(([id, Section]) => (
        <Section key={id} client={client} />
      ))}
      <ClientLeaveActions client={client} onArchived={onClose} />
    </CardWorkoutsProvider>
  );
});

/** Stands in the sheet's head, where its late arrival moves nothing. */
function AccountBadge({ hasAccount }: { readonly hasAccount: boolean }) {
  // Draws nothing also while the accounts are still loading, as the card passes false until then.
  if (!hasAccount) return null;
  return (
    <Badge variant="success" className="client-card__account" testId="client-has-account">
      <Icon name="check" size={14} />В приложении
    </Badge>
  );
}
