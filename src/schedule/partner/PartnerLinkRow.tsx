import type { ReactNode } from 'react';
import { partnerLinkDetail } from '@/model/partner/partnerLinkTexts';
import { initialsOf } from '@/model/profile/personName';
import type { PartnerLink } from '@/model/records/partner';
import { ListRow } from '@/ui/controls/ListRow';
import { ClientAvatar } from '@/ui/layout/ClientAvatar';

export function PartnerLinkRow({ link, badge }: { readonly link: PartnerLink; readonly badge: ReactNode }) {
  return (
    <ListRow leading={<ClientAvatar client={{ initials: initialsOf(link.partnerName) }} />} trailing={badge}>
      <b data-testid="partner-name">{link.partnerName}</b>
      <span className="small muted" data-testid="partner-detail">
        {partnerLinkDetail(link)}
      </span>
    </ListRow>
  );
}
