/*
 * Draws the partner's initials, name and a line of detail for a link, next to a badge chosen by
 * the caller. The badge is what tells an invitation from a standing link, so the row itself does
 * not look at the status.
 */
import type { ReactNode } from 'react';
import { partnerLinkDetail } from '@/model/partner/partnerLinkTexts';
import { initialsOf } from '@/model/profile/personName';
import type { PartnerLink } from '@/model/records/partner';
import { ListRow } from '@/ui/controls/ListRow';
import { ClientAvatar } from '@/ui/layout/ClientAvatar';

export function PartnerLinkRow({ link, badge }: { readonly link: PartnerLink; readonly badge: ReactNode }) {
  return (
    <ListRow leading={<ClientAvatar client={{ initials: initialsOf(link.partnerName) }} />}>
      <div className="row row--wrap">
        <b className="grow" data-testid="partner-name">
          {link.partnerName}
        </b>
        {badge}
      </div>
      <span className="small muted" data-testid="partner-detail">
        {partnerLinkDetail(link)}
      </span>
    </ListRow>
  );
}
