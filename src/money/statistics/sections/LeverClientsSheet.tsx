/*
 * Lists the clients a suggestion concerns in a bottom sheet, and can offer each a ready message.
 * The record that opens the sheet holds everything it shows, so the growth points and the load
 * section can share it. For each client the row is chosen anew: a contact button if there is both
 * an offer and a phone, a link to the card otherwise.
 */
import { reachablePhone } from '@/model/profile/contacts';
import type { Client } from '@/model/records/client';
import { morningOfferMessage } from '@/model/statistics/loadGrid';
import { ClientPhotoAvatar } from '@/people/avatars/ClientPhotoAvatar';
import { ContactCoachButton } from '@/people/contacts/ContactCoachButton';
import { ListRow, RowChevron, RowText } from '@/ui/controls/ListRow';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';
import type { RecordSheet } from '@/ui/dialogs/useRecordSheet';
import { ClientLinkRow } from './ClientLinkRow';

export interface LeverSheet {
  readonly title: string;
  readonly clients: readonly Client[];
  /** With it, a client who has a phone number gets a button that sends him this text. */
  readonly offer?: { readonly label: string; readonly message: (client: Client) => string };
}

export function morningOfferSheet(clients: readonly Client[], days: readonly string[]): LeverSheet {
  // One text serves as the title of the sheet and of the contact button.
  const title = 'Предложить утро';
  // The message is a function because the text is made for each client when his row is drawn; the
  // days are fixed once the sheet is opened.
  return { title, clients, offer: { label: title, message: (client) => morningOfferMessage(client, days) } };
}

/** The clients whom a suggestion concerns. */
export function LeverClientsSheet({ sheet: { open, record, close } }: { readonly sheet: RecordSheet<LeverSheet> }) {
  // There is nothing to draw without a record. Whether the sheet is open is a separate flag,
  // passed on to BottomSheet.
  if (!record) return null;
  const { title, clients, offer } = record;
  return (
    <BottomSheet open={open} title={title} onClose={close}>
      <div data-testid="stats-lever-clients">
        {offer && (
          <p className="small muted">
            Текст готов — откроется мессенджер клиента. Номера нет — строка ведёт в карточку.
          </p>
        )}
        {clients.map((client) => {
          // Both kinds of row carry the same test id, so a client is found whichever one he gets.
          const testId = `stats-lever-client-${client.id}`;
          // The checked number is what goes to the contact button, not the raw field of the
          // client.
          const phone = reachablePhone(client.phone);
          if (!offer || !phone) {
            return (
              <ClientLinkRow key={client.id} client={client} testId={testId}>
                <RowChevron />
              </ClientLinkRow>
            );
          }
          // This row has no click handler of its own: only the button at its end acts, and the
          // card is not reachable from here.
          return (
            <ListRow
              key={client.id}
              className="client-link-row"
              leading={<ClientPhotoAvatar client={client} size="sm" />}
              trailing={
                <ContactCoachButton
                  round
                  contact={{ phone, telegram: null }}
                  title={offer.label}
                  message={offer.message(client)}
                  testId={`stats-offer-${client.id}`}
                />
              }
              data-testid={testId}
            >
              <RowText title={client.name} />
            </ListRow>
          );
        })}
      </div>
    </BottomSheet>
  );
}
