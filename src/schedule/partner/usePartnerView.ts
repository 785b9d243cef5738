import { useState } from 'react';
import { firstNameOf } from '@/model/profile/personName';
import type { PartnerViewMode } from '@/model/records/partner';
import type { LocalDate } from '@/model/records/values';
import type { PartnerApi } from '@/persistence/services/partnerApi';
import { usePartnerApi } from '@/persistence/services/usePartnerApi';
import { usePartnerLink } from '@/persistence/services/usePartnerLink';
import { type LoadedPartnerSchedule, usePartnerSchedule } from './usePartnerSchedule';

export interface PartnerView extends LoadedPartnerSchedule {
  readonly api: PartnerApi;
  readonly name: string;
  readonly mode: PartnerViewMode;
  setMode(mode: PartnerViewMode): void;
}

/** The work partner as the calendar sees him; null without an active link. */
export function usePartnerView(date: LocalDate): PartnerView | null {
  const partner = usePartnerApi();
  const { link } = usePartnerLink(partner);
  const [mode, setMode] = useState(() => partner?.viewMode() ?? 'me');
  // Until the server answers, and in a gym without reception, the partner of the last visit is still the partner.
  const activeName = link?.status === 'active' ? link.partnerName : null;
  const fullName = link === undefined ? partner?.lastKnownName() : activeName;
  const api = typeof fullName === 'string' ? partner : undefined;
  const { schedule, failed } = usePartnerSchedule(mode === 'we' ? api : undefined, date);
  if (!api) return null;
  return {
    api,
    name: firstNameOf(fullName),
    mode,
    schedule,
    failed,
    setMode(chosen) {
      setMode(chosen);
      api.setViewMode(chosen);
    },
  };
}
