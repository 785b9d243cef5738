/*
 * Draws the top of the client card: photo, name, status, personal facts and a way to get in touch.
 * Most of it comes straight from the client's record; the date of leaving for another coach is
 * loaded separately and its line appears once it is known. The phone decides between a contact
 * button and a plainer fallback.
 */
import { useCallback } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { formatDayMonth } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import { useLoaded } from '@/core/loading/useLoaded';
import { clientBirthLine } from '@/model/clients/clientFigures';
import { reachablePhone } from '@/model/profile/contacts';
import type { Client } from '@/model/records/client';
import { CLIENT_STATUS_LABELS } from '@/model/sessions/statusLabels';
import { ClientPhotoAvatar } from '@/people/avatars/ClientPhotoAvatar';
import { ContactCoachButton } from '@/people/contacts/ContactCoachButton';
import { loadClientLeftDate } from '@/persistence/coach/cardCalls';
import { Badge } from '@/ui/controls/Badge';
import './ClientCardHeader.css';

/** More letters than two lines of the large type hold on a phone. */
const LONG_NAME = 28;

/**
 * The badge is left out for active clients, so it marks only a status that differs from the usual.
 * For a name within the limit `data-long` becomes undefined, which removes the attribute; `false`
 * would be written out as text and still match a selector for its presence.
 */
export function ClientCardHeader({ client }: { readonly client: Client }) {
  const today = useToday();
  const auth = useAuthSessionRef();
  // The loader stays the same function until the session ref or the client changes, so a mere
  // re-render doesn't give `useLoaded` a new one.
  const loadLeftOn = useCallback(() => loadClientLeftDate(auth, client.id), [auth, client.id]);
  // The number of merged records is passed along with the loader, so this argument changes when
  // another record is merged into the client.
  const leftOn = useLoaded(loadLeftOn, client.mergedIds?.length).value;
  const status = CLIENT_STATUS_LABELS[client.status];
  // Exactly one of the two is used: a reachable number gets the contact button, anything else goes
  // to `UnclearPhone` as it was typed.
  const phone = reachablePhone(client.phone);
  return (
    <div className="client-head">
      <ClientPhotoAvatar client={client} size="lg" ring />
      <div className="client-head__title">
        <h2 data-long={client.name.length > LONG_NAME || undefined} data-testid="client-detail-name">
          {client.name}
        </h2>
        {client.status !== 'active' && (
          <Badge size="sm" variant={status.variant} testId="client-detail-status">
            {status.label}
          </Badge>
        )}
      </div>
      <div className="client-head__facts">
        {leftOn && (
          <p className="client-head__left" data-testid="client-detail-left">
            {client.gender === 'female' ? 'Перешла' : 'Перешёл'} к другому тренеру {formatDayMonth(leftOn)}
          </p>
        )}
        <p className="muted" data-testid="client-detail-birth">
          {clientBirthLine(client, today)}
        </p>
        {client.goal && (
          <p>
            <span className="muted">Цель:</span> {client.goal}
          </p>
        )}
        {!phone && <UnclearPhone text={client.phone} />}
      </div>
      {phone && (
        <ContactCoachButton
          contact={{ telegram: null, phone }}
          title="Связаться с клиентом"
          icon="message"
          iconOnly
          className="client-head__contact"
          testId="client-detail-contact"
        />
      )}
    </div>
  );
}

/** A short number may still be one of the coach's own town. */
function UnclearPhone({ text }: { readonly text: string }) {
  // The link gets only the digits while the text stays as typed: 12-34-56 is shown so and dials
  // 123456. Text without digits is shown as a plain paragraph, and a blank one draws nothing.
  const digits = text.replace(/\D/g, '');
  return digits ? <a href={`tel:${digits}`}>{text}</a> : text.trim() && <p>{text}</p>;
}
