/*
 * Draws one package that is ending, with its client, its expected price and how or when it ends. A
 * reported payment changes the row: the badge says that the client has paid, and the button that
 * offers a renewal goes away. Without one, the button appears if the client can be reached by
 * phone.
 */
import { formatDayMonth } from '@/core/dates/dateTexts';
import { formatRubles } from '@/model/money/amounts';
import { reachablePhone } from '@/model/profile/contacts';
import { didVerb } from '@/model/profile/personName';
import type { PaymentClaim } from '@/model/records/payment';
import { type RenewalEnding, renewalOfferMessage } from '@/model/statistics/monthPlan';
import { Amount } from '@/money/figures/Figures';
import { ContactCoachButton } from '@/people/contacts/ContactCoachButton';
import { Badge } from '@/ui/controls/Badge';
import { ClientLinkRow } from './ClientLinkRow';
import './RenewalRow.css';

interface RenewalRowProps {
  readonly ending: RenewalEnding;
  /** The payments that the client has reported. With one there is nothing left to offer him. */
  readonly claims: readonly PaymentClaim[];
}

export function RenewalRow({ ending, claims }: RenewalRowProps) {
  const claimed = claims.length > 0;
  // One receipt among several claims is enough for the badge to mention it.
  const hasReceipt = claims.some(({ receiptPath }) => receiptPath);
  const { contract, client, date, how, expected } = ending;
  const day = formatDayMonth(date);
  // `how` picks one of three wordings, so a new kind of ending needs its own entry here. An ended
  // package also gets a warning badge, unless a claim takes that place.
  const when = { ended: `закончился ${day}`, pace: `≈ ${day} по темпу`, planned: `закончится ${day}` }[how];
  // Null hides the offer button, whether because of a claim or for want of a usable phone.
  const phone = claimed ? null : reachablePhone(client.phone);
  // The note keeps only what follows the last ' — ' of the variant name: 'A — B' gives 'B', and a
  // name without the dash is shown whole.
  return (
    <div className="renewal-row" data-testid={`stats-plan-row-${contract.id}`}>
      <ClientLinkRow client={client} note={`${contract.variantName.split(' — ').at(-1)} · ${when}`}>
        <span className="renewal-row__side">
          <Amount>{formatRubles(expected)}</Amount>
          {(claimed || how === 'ended') && (
            <Badge size="sm" variant={claimed ? 'success' : 'warning'}>
              {claimed ? `${didVerb('оплатил', client.gender)}${hasReceipt ? ' · чек' : ''}` : 'продления нет'}
            </Badge>
          )}
        </span>
      </ClientLinkRow>
      {phone && (
        <ContactCoachButton
          iconOnly
          contact={{ phone, telegram: null }}
          title="Предложить продление"
          message={renewalOfferMessage(ending)}
          className="renewal-row__offer"
          testId={`stats-plan-offer-${contract.id}`}
        />
      )}
    </div>
  );
}
