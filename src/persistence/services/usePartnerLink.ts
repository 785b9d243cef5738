import { useState } from 'react';
import { useLoaded } from '@/core/loading/useLoaded';
import type { PartnerLink } from '@/model/records/partner';
import type { PartnerApi } from '@/persistence/services/partnerApi';

interface LoadedPartnerLink {
  /** Undefined until the server has answered; null when there is neither a partner nor an invitation. */
  readonly link: PartnerLink | null | undefined;
  readonly failed: boolean;
  reload(): void;
}

export function usePartnerLink(partner: PartnerApi | null | undefined): LoadedPartnerLink {
  const { value, failed, reload } = useLoaded(partner?.status);
  // What is known stays when a later question fails.
  const [link, setLink] = useState(value);
  if (value !== undefined && value !== link) setLink(value);
  return { link, failed: failed && link === undefined, reload };
}
