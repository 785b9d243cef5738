/*
 * A row of quick actions over the client list, with the poll results and the two sheets that the
 * actions open. What the store holds decides which buttons appear: the invitation is offered even
 * with no clients, the others need at least one. Sending a poll from the announcement sheet
 * reloads the results shown here.
 */
import { useState } from 'react';
import { PollResults } from '@/clients/announcements/PollResults';
import { ClientQuickAction } from '@/clients/card/ClientQuickAction';
import { InviteSheet } from '@/clients/invites/InviteSheet';
import { useLoaded } from '@/core/loading/useLoaded';
import { useAppActions, useAppSelector } from '@/state/store/storeHooks';
import { lazySheet } from '@/ui/dialogs/lazySheet';
import './ClientsTools.css';

/**
 * The dynamic import keeps the sheet's module out of the code that has to load with these buttons.
 */
const AnnouncementSheet = lazySheet(
  async () => (await import('@/clients/announcements/AnnouncementSheet')).AnnouncementSheet,
);

/** What the coach does for all his clients at once. */
export function ClientsTools({ onOpenRating }: { readonly onOpenRating: () => void }) {
  // `sendAnnouncement` may be absent, and then its button isn't drawn.
  const { sendAnnouncement, loadPolls } = useAppActions();
  // Selects a boolean and not the list, so editing a client doesn't redraw the tools.
  const hasClients = useAppSelector((state) => state.clients.length > 0);
  const rewardsEnabled = useAppSelector((state) => state.regulation.rewardsEnabled);
  // Without clients there is no loader to run. Once the first client appears, the argument changes
  // from null to `loadPolls`.
  const polls = useLoaded(hasClients ? loadPolls : null);
  // One value names the open sheet, so both can't be open together.
  const [sheet, setSheet] = useState<'invite' | 'announcement' | null>(null);
  const close = () => setSheet(null);
  return (
    <>
      <div className="clients-tools">
        {hasClients && rewardsEnabled && (
          <ClientQuickAction
            icon="trophy"
            tone="warning"
            label="Рейтинг"
            testId="clients-rating-btn"
            usage="tap:clients.rating"
            onClick={onOpenRating}
          />
        )}
        {hasClients && sendAnnouncement && (
          <ClientQuickAction
            icon="megaphone"
            tone="info"
            label="Объявление"
            testId="clients-announcement-btn"
            usage="tap:clients.announcement"
            onClick={() => setSheet('announcement')}
          />
        )}
        <ClientQuickAction
          icon="link"
          tone="primary"
          label="Пригласить"
          testId="clients-invite-link-btn"
          usage="tap:clients.invite-link"
          onClick={() => setSheet('invite')}
        />
      </div>
      <PollResults polls={polls} />
      <InviteSheet open={sheet === 'invite'} target={null} onClose={close} />
      <AnnouncementSheet open={sheet === 'announcement'} onPollSent={polls.reload} onClose={close} />
    </>
  );
}
