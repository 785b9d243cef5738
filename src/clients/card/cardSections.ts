/*
 * Maps section names to the components that make up the body of the client card. The order of the
 * entries is the order on the screen, because string keys like these are walked in the order they
 * were written. The progress section alone is loaded on demand; the others come with the card.
 */
import type { ComponentType } from 'react';
import { ClientChangeLogSection } from '@/clients/changeLog/ClientChangeLogSection';
import type { Client } from '@/model/records/client';
import { lazyBlock } from '@/ui/layout/lazyBlock';
import { ClientFinanceSection } from './ClientFinanceSection';
import { ClientHealthGroup } from './ClientHealthGroup';
import { ClientNotesSection } from './ClientNotesSection';
import { ClientProgramsSection } from './ClientProgramsSection';
import { ClientRegulationSection } from './ClientRegulationSection';
import { ClientShopCardSection } from './ClientShopCardSection';
import { ClientTelegramSwitches } from './ClientTelegramSwitches';
import { ContractHistorySection } from './ContractHistorySection';
import { ClientHistorySection } from './workouts/ClientHistorySection';
import { ClientWorkoutsSection } from './workouts/ClientWorkoutsSection';

/**
 * All a section is given is the client. Whatever else it needs it must take from the store or a
 * context, as the history does with the card's workouts.
 */
interface CardSectionProps {
  readonly client: Client;
}

/** The client card under its head, top to bottom. A section draws nothing for a client whom it does not concern. */
export const CARD_SECTIONS: Readonly<Record<string, ComponentType<CardSectionProps>>> = {
  telegram: ClientTelegramSwitches,
  finance: ClientFinanceSection,
  shop: ClientShopCardSection,
  health: ClientHealthGroup,
  regulation: ClientRegulationSection,
  history: ClientHistorySection,
  progress: lazyBlock(async () => (await import('./body/ClientProgressSection')).ClientProgressSection),
  programs: ClientProgramsSection,
  ownWorkouts: ClientWorkoutsSection,
  notes: ClientNotesSection,
  contractHistory: ContractHistorySection,
  changeLog: ClientChangeLogSection,
};
