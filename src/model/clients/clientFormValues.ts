/** What the client form holds while it is open, and the card that comes of it. */

import { defined } from '@/core/fields';
import { sortedByName } from '@/core/text/sortedByName';
import { familyPayerCandidates } from '@/model/money/sharing/familyLinks';
import { initialsOf } from '@/model/profile/personName';
import type { Client, ClientStatus, Gender } from '@/model/records/client';
import { paletteColorFor } from './avatarColor';

export interface ClientFormValues {
  readonly name: string;
  readonly phone: string;
  readonly goal: string;
  readonly status: ClientStatus;
  readonly gender: Gender | '';
  readonly birthDate: string;
  readonly payerClientId: string;
  readonly guardianView: boolean;
}

export function clientFormInitialValues(client: Client | undefined): ClientFormValues {
  return {
    name: client?.name ?? '',
    phone: client?.phone ?? '',
    goal: client?.goal ?? '',
    status: client?.status ?? 'active',
    gender: client?.gender ?? '',
    birthDate: client?.birthDate ?? '',
    payerClientId: client?.payerClientId ?? '',
    guardianView: client?.guardianView === true,
  };
}

/** What the form says of a card. A field without a value is taken off it. */
export type ClientFormFields = ReturnType<typeof clientFormFields>;

export function clientFormFields(values: ClientFormValues, card: Pick<Client, 'status'> | undefined) {
  const name = values.name.trim();
  return {
    name,
    initials: initialsOf(name),
    goal: values.goal.trim(),
    phone: values.phone.trim(),
    status: card?.status === 'archived' ? ('archived' as const) : values.status,
    gender: values.gender || undefined,
    birthDate: values.birthDate || undefined,
    payerClientId: values.payerClientId || undefined,
    guardianView: (values.payerClientId !== '' && values.guardianView) || undefined,
  } satisfies Record<keyof ClientFormValues | 'initials', unknown>;
}

export function newClient(fields: ClientFormFields, card: Pick<Client, 'id' | 'joinedAt'>): Client {
  const color = paletteColorFor(fields.name);
  return defined({ ...card, ...fields, color, sessionsLeft: 0, programId: null, tags: [] });
}

/** Nobody is offered from the archive, but a payer who has gone there stays chosen. */
export function payerChoices(clients: readonly Client[], clientId: string, chosenId: string): readonly Client[] {
  return sortedByName(
    familyPayerCandidates(clients, clientId).filter(({ id, status }) => status !== 'archived' || id === chosenId),
  );
}
