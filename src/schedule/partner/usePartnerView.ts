import { useState } from 'react';
import { firstNameOf } from '@/model/profile/personName';
import type { PartnerViewMode } from '@/model/records/partner';
import type { LocalDate } from '@/model/records/values';
import { usePartnerLink } from '@/persistence/services/usePartnerLink';
import type { PartnerApi } from '@/state/dataStore';
import { useAppActions } from '@/state/store/storeHooks';
import { type LoadedPartnerSchedule, usePartnerSchedule } from './usePartnerSchedule';

export interface PartnerView extends LoadedPartnerSchedule {
  readonly api: PartnerApi;
  readonly name: string;
  readonly mode: PartnerViewMode;
  setMode(mode: PartnerViewMode): void;
}

/** The work partner as the calendar sees him; null without an active link. */
export function usePartnerView(date: LocalDate): PartnerView | null {
  const { partner } = useAppActions();
  const { link } = usePartnerLink(partner);
  const [mode, setMode] = useState(() => partner?.viewMode() ?? 'me');
  const api = link?.status === 'active' ? partner : undefined;
  const { schedule, failed } = usePartnerSchedule(mode === 'we' ? api : undefined, date);
  if (!api || !link) return null;
  return {
    api,
    name: firstNameOf(link.partnerName),
    mode,
    schedule,
    failed,
    setMode(chosen) {
      setMode(chosen);
      api.setViewMode(chosen);
    },
  };
}
