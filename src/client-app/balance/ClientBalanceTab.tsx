/*
 * Puts together the client's balance screen: packages, pair bonus, money, shop, reported payments
 * and the account moves. The figures are derived from the bundle on each render, and the state
 * kept here is only which sheet is open. `ownFinance` steers the lower half: with a result the
 * client sees his own money card, with null a note that someone else pays. The shop and the claims
 * list both open the same payment sheet, which is mounted once here and driven through `claim`.
 */
import { useState } from 'react';
import type { ClientScreenProps } from '@/client-app/shell/places';
import { useToday } from '@/core/dates/useClock';
import { ownFinance } from '@/model/client-app/homeSummary';
import { formatRubleAmount, roundMoney, withoutPettyDebt } from '@/model/money/amounts';
import type { ClientFinance } from '@/model/money/balance/clientFinance';
import { overageCostOfClient } from '@/model/money/balance/contractCost';
import { clientPairBonus } from '@/model/money/bonus/pairBonusLedger';
import type { SharedPackage } from '@/model/money/sharing/sharedPackages';
import { openPurchasesTotal } from '@/model/money/shop/packagePurchases';
import { initialsOf } from '@/model/profile/personName';
import type { Money } from '@/model/records/values';
import { ClientPairBonusCard } from '@/money/bonus/ClientPairBonusCard';
import { AmountLine } from '@/money/figures/Figures';
import { PaymentGuideSheet } from '@/money/guide/PaymentGuideSheet';
import { Badge } from '@/ui/controls/Badge';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { Icon } from '@/ui/icons/Icon';
import { Page, PageHeader } from '@/ui/layout/Page';
import { AccountMovesButton } from './AccountMoves';
import { BalancePackages } from './BalancePackages';
import { PaymentClaimSheet } from './PaymentClaimSheet';
import { PaymentClaimsSection } from './PaymentClaimsSection';
import { ClientShopSection } from './shop/ClientShopSection';
import './ClientBalanceTab.css';

/** The client's packages and money, computed by the same rules as the coach's screens. */
export function ClientBalanceTab({ data, updateData, navigation }: ClientScreenProps) {
  const today = useToday();
  const [guideOpen, setGuideOpen] = useState(false);
  /** Opened on the amount that stands in its field. */
  const claim = useRecordSheet<string>();
  // Null switches the money card to `PayerCard`, and the shop then counts from a balance of 0.
  const finance = ownFinance(data);
  const pairBonus = clientPairBonus(data, today);
  // Spread into the shop, the claims list and the payment sheet, so all three read one bundle and
  // write through the same `updateData`.
  const bundle = { data, updateData };
  /** Whoever trains on another's package may still buy something of his own. A payment that he has reported stays. */
  const maySpend =
    finance !== null || data.shop.variants.length + data.programShop.length + data.paymentClaims.length > 0;
  // Taken off the balance before the shop sees it, so money meant for open purchases cannot be
  // counted twice: a balance of 5000 with 1500 set aside leaves 3500 to spend.
  const setAside = openPurchasesTotal(data.packagePurchases, data.contracts);

  // The payment sheet opens with the amount handed over by the shop, or with an empty field from
  // the claims list. Its key is the client's id, so another client card gets a fresh sheet and
  // nothing typed for the former one carries over. The sheets sit outside the conditional blocks
  // and stay mounted when those come and go.
  return (
    <Page data-testid="client-balance">
      <PageHeader title="Баланс" />
      <Button
        variant="ghost"
        size="sm"
        className="client-balance__guide"
        data-testid="client-payment-guide-open"
        onClick={() => setGuideOpen(true)}
      >
        <Icon name="info" size={18} />
        Как устроены оплата и списание
      </Button>
      <BalancePackages data={data} today={today} />
      {pairBonus && (
        <ClientPairBonusCard
          client={{ ...data.client, initials: initialsOf(data.selfName ?? '') }}
          ledger={pairBonus}
          capPercent={pairBonus.settings.capPercent}
          rewards={data.rewards}
          contracts={data.contracts}
          hasShop={data.shop.variants.length > 0}
        />
      )}
      {finance ? (
        <MoneyCard
          finance={finance}
          overage={overageCostOfClient(data.client.id, { ...data, activeContracts: data.contracts })}
        />
      ) : (
        <PayerCard shared={data.pairPackages} />
      )}
      {maySpend && (
        <>
          <ClientShopSection
            {...bundle}
            money={withoutPettyDebt(roundMoney((finance?.balance ?? 0) - setAside))}
            onTopUp={(amount) => claim.show(String(amount))}
            onOpenWorkouts={() => navigation.go('workouts')}
          />
          <PaymentClaimsSection {...bundle} onAdd={() => claim.show('')} />
        </>
      )}
      <AccountMovesButton data={data} />
      <p className="client-balance__closing small muted">Цифры считает приложение тренера. Здесь их только видно.</p>
      <PaymentClaimSheet key={data.client.id} {...bundle} sheet={claim} />
      <PaymentGuideSheet role="client" open={guideOpen} onClose={() => setGuideOpen(false)} />
    </Page>
  );
}

/**
 * `totalCharged` includes programs and sessions beyond the package, which have lines of their own
 * here, so both are taken off the packages line. With 30000 charged, 5000 of it for programs and
 * 2000 for extra sessions, packages show 23000 and the lines still add up. The lines for extras,
 * programs and forgiven sums appear only above zero.
 */
function MoneyCard({ finance, overage }: { readonly finance: ClientFinance; readonly overage: Money }) {
  const { totalPaid, forgiven, totalCharged, programsCharged, debtAmount, prepaidAmount } = finance;
  // Used only when there is no debt. A debt takes the badge first, then an advance, and "Без
  // долга" is what remains when neither is above zero.
  const settled = prepaidAmount > 0 ? `Аванс ${formatRubleAmount(prepaidAmount)}` : 'Без долга';
  return (
    <Card variant="section" data-testid="client-balance-money">
      <AmountLine label="Оплачено">{formatRubleAmount(totalPaid)}</AmountLine>
      <AmountLine label="Пакеты">{formatRubleAmount(roundMoney(totalCharged - programsCharged - overage))}</AmountLine>
      {overage > 0 && <AmountLine label="Занятия сверх пакета">{formatRubleAmount(overage)}</AmountLine>}
      {programsCharged > 0 && (
        <AmountLine label="Программы" testId="client-balance-programs">
          {formatRubleAmount(programsCharged)}
        </AmountLine>
      )}
      {forgiven > 0 && (
        <AmountLine label="Прощено" testId="client-balance-forgiven">
          {formatRubleAmount(forgiven)}
        </AmountLine>
      )}
      <hr />
      <p className="row">
        <b className="grow">Ваш баланс</b>
        <Badge variant={debtAmount > 0 ? 'danger' : 'success'} className="client-balance__verdict">
          {debtAmount > 0 ? `К оплате ${formatRubleAmount(debtAmount)}` : settled}
        </Badge>
      </p>
    </Card>
  );
}

/**
 * Stands in for the money card when the client has no finance of his own, and names no sums,
 * because those belong to whoever the package is made out to.
 */
function PayerCard({ shared }: { readonly shared: readonly SharedPackage[] }) {
  // The family wording needs every shared package to be a family one; a single other package among
  // them switches the whole text to the one for two. An empty list passes `every` and gets the
  // family wording.
  const charging = shared.every(({ family }) => family)
    ? 'Пакет общий: ваши занятия списываются с него'
    : 'Блок общий на двоих: занятия списываются с него у обоих';
  return (
    <Card variant="section" data-testid="client-balance-pair-money">
      <b>Оплата — у того, кто оформил пакет</b>
      <p className="muted">{charging}, а платежи и остаток денег ведёт тот, на кого он оформлен.</p>
    </Card>
  );
}
