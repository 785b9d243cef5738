/*
 * Renders a finished quote as a summary: sessions and price in the heading, then switches and
 * notes that appear only when their figures call for them, then the account before and after. The
 * quote supplies the amounts, and only simple differences, such as the saving, are worked out
 * here. A switch changes nothing itself: it sends one field of the draft through onChange, and new
 * figures can come only with new props. The small functions at the end build the Russian phrases
 * for discounts and unpaid sessions.
 */
import { formatDayMonth } from '@/core/dates/dateTexts';
import { formatDecimalComma } from '@/core/text/numbers';
import { countWithPlural, formatSessionCount } from '@/core/text/plural';
import {
  formatRubleAmount,
  formatRubles,
  formatRublesAbs,
  formatSignedRubles,
  withoutPettyDebt,
} from '@/model/money/amounts';
import type { UncoveredForNewPackage } from '@/model/money/charges/uncoveredSessions';
import type { IssueDraft, IssueQuote } from '@/model/money/contracts/issueDraft';
import type { Client } from '@/model/records/client';
import type { RewardGrant } from '@/model/records/reward';
import { rewardPeriodResultsTitle } from '@/model/rewards/rewardTexts';
import { byId } from '@/model/slices/sliceIndex';
import { AmountLine, Well } from '@/money/figures/Figures';
import { PairTag } from '@/ui/controls/PairTag';
import { ClauseDot } from '@/ui/controls/Phrase';
import { SwitchRow } from '@/ui/controls/SwitchRow';

interface IssuePreviewProps {
  readonly draft: IssueDraft;
  readonly quote: IssueQuote;
  readonly clientId: string;
  readonly clients: readonly Client[];
  /**
   * Receives just the field that changed, such as { useDiscount: false }, not a whole draft.
   */
  readonly onChange: (fields: Partial<IssueDraft>) => void;
}

/** What the client gets, what he pays for it, and where that leaves his account. */
export function IssuePreview({ draft, quote, clientId, clients, onChange }: IssuePreviewProps) {
  const { terms, price, carried, gifts, heldBefore, movedOver, leaveDays } = quote;
  // Turns an unset or NaN count into 0, since a single NaN would spoil the whole sum in the
  // heading. With 10 sessions in the block, 1.5 carried over and 1 gift, the heading counts 12.5.
  const sessions = terms.sessions || 0;
  // The discount row depends on a discount being there, not on its being switched on, so one that
  // is off can be turned on again. The list price is struck through only when it differs from the
  // final one. A final price of 0 leaves out the account part altogether.
  return (
    <Well testId="contract-preview">
      <h3>
        <span data-testid="preview-sessions">{formatSessionCount(sessions + carried + gifts)}</span>
        <ClauseDot />
        <span data-testid="preview-price">
          {price.final !== price.list && (
            <>
              <s className="small muted">{formatRubleAmount(price.list)}</s>{' '}
            </>
          )}
          {formatRubleAmount(price.final)}
        </span>
      </h3>
      {price.discount && (
        <SwitchRow
          title={discountTitle(price.discount, clientId, clients)}
          note={
            draft.useDiscount
              ? `Экономия ${formatRubleAmount(price.list - price.discounted)}`
              : 'Выключена — скидка останется на следующий блок'
          }
          on={draft.useDiscount}
          data-testid="preview-reward-discount"
          switchTestId="preview-reward-discount-toggle"
          onChange={(useDiscount) => onChange({ useDiscount })}
        />
      )}
      {price.bonus > 0 && (
        <SwitchRow
          title={`Бонус вдвоём · ${formatRubles(price.bonus)}`}
          note={<BonusNote price={price} on={draft.usePairBonus} />}
          on={draft.usePairBonus}
          data-testid="preview-pair-bonus"
          switchTestId="preview-pair-bonus-toggle"
          onChange={(usePairBonus) => onChange({ usePairBonus })}
        />
      )}
      {price.bonusExcluded && (
        <p className="small muted" data-testid="preview-pair-bonus-excluded">
          <PairTag tone="grey">без бонуса вдвоём</PairTag> На этот блок бонус не действует: тренировки по нему бонус не
          приносят
          {price.bonusAvailable > 0 &&
            `, а ${formatRubles(price.bonusAvailable)} бонуса клиента останутся на другой блок`}
          .
        </p>
      )}
      {heldBefore && heldBefore.sessions.length > 0 && (
        <p className="small" data-testid="preview-paid-before">
          {heldBeforeText(heldBefore, terms.pairClientId !== undefined)}
        </p>
      )}
      {movedOver.units > 0 && (
        <p className="small" data-testid="preview-moved-over">
          Перейдут проведённые сверх прежнего блока: {daysOf(movedOver)}. Останется {formatSessionCount(movedOver.left)}
          .
        </p>
      )}
      {gifts > 0 && (
        <p className="small" data-testid="preview-reward-gift">
          +{formatSessionCount(gifts)} в подарок — оплата блока та же
        </p>
      )}
      {carried > 0 && (
        <p className="small" data-testid="preview-carried-sessions">
          {formatDecimalComma(sessions)} в блоке + {formatDecimalComma(carried)}, которые оставались у клиента
        </p>
      )}
      {leaveDays > 0 && (
        <p className="small" data-testid="preview-leave-days">
          +{countWithPlural(leaveDays, 'день', 'дня', 'дней')} к сроку — вы в это время не работаете
        </p>
      )}
      {price.final > 0 && <AccountAfter quote={quote} />}
    </Well>
  );
}

/**
 * The bonus comes off the price that already has the discount in it: with 9000 discounted and a
 * bonus of 500, the tag shows 9000 struck through and then 8500. When the switch is off, a plain
 * sentence takes the place of the tag with the prices.
 */
function BonusNote({ price, on }: { readonly price: IssueQuote['price']; readonly on: boolean }) {
  return (
    <span className="row row--wrap">
      <PairTag tone="pink" icon="heart">{`${price.bonusTrainings} вдвоём`}</PairTag>
      {on ? (
        <PairTag tone="green">
          <s>{formatRubles(price.discounted)}</s> → {formatRubles(price.discounted - price.bonus)}
        </PairTag>
      ) : (
        'Выключен — бонус останется на следующий блок, пока не истёк срок'
      )}
    </span>
  );
}

/**
 * The rows read as a sum from top to bottom. With a debt of 2000, a block for 10 000 and 12 000
 * paid now, they show the debt, minus 10 000, plus 12 000 and the result. That result is taken
 * from account.after, not added up here, so a row added to the list does not change it.
 */
function AccountAfter({ quote: { account, price, payment, movedOver } }: { readonly quote: IssueQuote }) {
  // Both balances are adjusted before their sign is tested, so that label, tone and amount rest on
  // the same number. The amounts are printed without a sign, which leaves it to the label to say
  // whether this is a debt; exactly 0 counts as money on the account.
  const [before, after] = [withoutPettyDebt(account.before), withoutPettyDebt(account.after)];
  return (
    <div className="stack stack--tight" data-testid="preview-account">
      <hr />
      <AmountLine label={before < 0 ? 'Долг на счёте' : 'На счёте'}>{formatRublesAbs(before)}</AmountLine>
      {movedOver.price > 0 && (
        <AmountLine label="Занятия сверх прежнего">{formatSignedRubles(movedOver.price)}</AmountLine>
      )}
      <AmountLine label="Блок">{formatSignedRubles(-price.final)}</AmountLine>
      {payment && <AmountLine label="Оплачено сейчас">{formatSignedRubles(payment.amount)}</AmountLine>}
      <AmountLine
        label={after < 0 ? 'Останется долг' : 'Останется на счёте'}
        tone={after < 0 ? 'bad' : 'good'}
        testId="preview-account-after"
      >
        {formatRublesAbs(after)}
      </AmountLine>
    </div>
  );
}

/** The discount may have been earned by the client's partner or by someone he pays for. */
function discountTitle(discount: RewardGrant, clientId: string, clients: readonly Client[]) {
  // The grant's own clientId is renamed, because the parameter of that name is the client the
  // block is for.
  const { percent, clientId: earnerId } = discount;
  // The earner is named only when it is somebody else. One who is not in the list is still marked,
  // with the word «клиент».
  const earner = earnerId === clientId ? '' : ` · ${byId(clients).get(earnerId)?.name ?? 'клиент'}`;
  return `Скидка ${percent}% · ${discountReason(discount)}${earner}`;
}

/**
 * A friend grant keeps its wording even if it carries a period. For other kinds the period gives
 * the title, put in lower case because it stands in the middle of a line.
 */
function discountReason({ kind, period }: RewardGrant): string {
  if (kind === 'friend') return 'за друга';
  return period ? rewardPeriodResultsTitle(period).toLowerCase() : 'за часы';
}

/**
 * Days are compared after formatting, so two sessions on one day give a single entry. The Set
 * keeps the order in which the sessions came.
 */
function daysOf({ sessions }: UncoveredForNewPackage): string {
  return [...new Set(sessions.map(({ date }) => formatDayMonth(date)))].join(', ');
}

function heldBeforeText(held: UncoveredForNewPackage, isPair: boolean): string {
  const { sessions, units, left } = held;
  // In a pair block one training can stand as two session records. With 4 records and 2 units the
  // note explains why fewer are written off than are held; when the numbers match there is nothing
  // to explain.
  const shared = isPair && units < sessions.length ? ' (пара — одно занятие)' : '';
  // A left of 0 still reads as what remains. A left of -2 is negated, so the text speaks of 2
  // sessions lacking and not of a negative count.
  const rest =
    left >= 0
      ? `Останется ${formatSessionCount(left)}.`
      : `Не хватает ${formatSessionCount(-left)} — останутся долгом.`;
  return `Спишутся проведённые без оплаты: ${daysOf(held)}${shared}. ${rest}`;
}
