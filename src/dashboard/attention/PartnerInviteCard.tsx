/*
 * Shows an incoming partner invitation that still waits for an answer, with buttons to accept or
 * decline it. Both go through one answer function, which sends the choice, shows a toast and then
 * hides the card. While a choice is being sent both buttons are disabled, and on failure the card
 * stays with the error text.
 */
import { useState } from 'react';
import { partnerErrorText } from '@/model/partner/partnerErrors';
import { partnerLinkDetail } from '@/model/partner/partnerLinkTexts';
import { initialsOf } from '@/model/profile/personName';
import { usePartnerApi } from '@/persistence/services/usePartnerApi';
import { usePartnerLink } from '@/persistence/services/usePartnerLink';
import { Button } from '@/ui/controls/Button';
import { useSaving } from '@/ui/forms/useSaving';
import { SectionCard } from '@/ui/layout/SectionCard';
import { Callout } from '@/ui/notices/Callout';
import { useToast } from '@/ui/notices/ToastProvider';
import { PersonRow } from './PersonRow';

export function PartnerInviteCard() {
  const partner = usePartnerApi();
  const { link } = usePartnerLink(partner);
  const { showToast } = useToast();
  const { saving, error, save } = useSaving(partnerErrorText);
  // Hides the card as soon as the answer has gone through, without waiting for link to show the
  // new status.
  const [answered, setAnswered] = useState(false);
  // Covers a missing service, a missing link, a link already settled and an invitation that the
  // coach has sent. It also narrows partner and link to present values for the code below, and
  // stands after the hooks so that their order stays the same.
  if (!partner || answered || link?.status !== 'pending' || link.direction !== 'incoming') return null;

  const answer = (accept: boolean) =>
    save(async () => {
      // The toast and the hiding wait for this call. If it rejects, neither happens, and save gets
      // the error for partnerErrorText to put into words.
      await partner.respond(link.id, accept);
      showToast(accept ? `Связь установлена: ${link.partnerName || 'партнёр'}` : 'Приглашение отклонено');
      setAnswered(true);
    });

  return (
    <SectionCard icon="clients" title="Партнёр по работе" count={1} testId="partner-invite-today">
      <div className="stack stack--tight">
        <PersonRow
          person={{ initials: initialsOf(link.partnerName) }}
          title={link.partnerName}
          note={partnerLinkDetail(link)}
        />
        {error && (
          <Callout tone="danger" testId="partner-invite-today-error">
            {error}
          </Callout>
        )}
        <div className="form-row">
          <Button
            variant="ghost"
            disabled={saving}
            data-testid="partner-invite-today-decline"
            onClick={() => answer(false)}
          >
            Отклонить
          </Button>
          <Button disabled={saving} data-testid="partner-invite-today-accept" onClick={() => answer(true)}>
            Принять
          </Button>
        </div>
      </div>
    </SectionCard>
  );
}
