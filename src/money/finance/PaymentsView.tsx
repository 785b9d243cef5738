/*
 * Arranges the payments view in two columns: claims, income and the daily breakdown in one;
 * totals, the guide link and four client groups in the other. The totals and the groups come from
 * one overview object, so counts and lists agree, while claims and daily earnings read the store
 * themselves. The first render leaves out the daily breakdown and the client groups, and a
 * deferred render adds them.
 */
import { useDeferredValue, useState } from 'react';
import { formatClientCount } from '@/core/text/plural';
import { formatRubles } from '@/model/money/amounts';
import type { FinanceOverview } from '@/model/money/finance/financeOverview';
import type { LocalDate } from '@/model/records/values';
import { Fact, FactGrid } from '@/money/figures/Figures';
import { PaymentGuideSheet } from '@/money/guide/PaymentGuideSheet';
import { Card } from '@/ui/controls/Card';
import { LinkRow } from '@/ui/layout/LinkRow';
import { FinanceClaimsSection } from './FinanceClaimsSection';
import { FinanceClientGroup } from './FinanceClientGroup';
import { FinanceDailyBreakdown } from './FinanceDailyBreakdown';
import { IncomeCard } from './IncomeCard';

interface PaymentsViewProps {
  readonly overview: FinanceOverview;
  readonly today: LocalDate;
}

/** What came in this month, and who owes or has paid ahead. */
export function PaymentsView({ overview, today }: PaymentsViewProps) {
  // Held here because a row in this view opens the sheet and the sheet asks to close through
  // onClose. The sheet gets no actions, so its steps have no buttons and it ends with the note on
  // where to find them.
  const [guideOpen, setGuideOpen] = useState(false);
  // FinanceClientGroup renders nothing for an empty list, so the lists are passed on without a
  // check.
  const { debtors, prepaid, settled, noPackage, totalDebt, totalPrepaid } = overview;
  // The lists lie below the first screenful of a phone: they follow once the month's figures are painted.
  const isPainted = useDeferredValue(true, false);
  // The number of debtors, not the sum, decides the tone, and both debt figures share it.
  const debtTone = debtors.length > 0 ? 'bad' : undefined;
  return (
    <div className="page-columns">
      <div className="stack">
        <FinanceClaimsSection />
        <IncomeCard overview={overview} today={today} />
        {isPainted && <FinanceDailyBreakdown today={today} />}
      </div>
      <div className="stack">
        <Card data-testid="finance-summary">
          <FactGrid large>
            <Fact label="Должников" tone={debtTone} testId="finance-debt-count">
              {debtors.length}
            </Fact>
            <Fact label="Общий долг" tone={debtTone} testId="finance-total-debt">
              {formatRubles(totalDebt)}
            </Fact>
            <Fact label="Предоплата" testId="finance-prepaid-count">
              {formatClientCount(prepaid.length)}
            </Fact>
            <Fact label="Сумма предоплат" testId="finance-total-prepaid">
              {formatRubles(totalPrepaid)}
            </Fact>
          </FactGrid>
        </Card>
        <Card variant="flat-list">
          <LinkRow
            icon="info"
            tone="info"
            title="Как устроены оплата и списание"
            testId="finance-payment-guide"
            onClick={() => setGuideOpen(true)}
          />
        </Card>
        {isPainted && (
          <>
            <FinanceClientGroup
              title="Должники"
              testId="finance-debtors"
              hint="Нажмите на клиента — откроется его карточка, там «Внести оплату»."
              rows={debtors}
            />
            <FinanceClientGroup title="С предоплатой" testId="finance-prepaid" rows={prepaid} />
            <FinanceClientGroup title="Рассчитаны" testId="finance-settled" rows={settled} />
            <FinanceClientGroup title="Без пакета" testId="finance-no-package" rows={noPackage} />
          </>
        )}
      </div>
      <PaymentGuideSheet role="coach" open={guideOpen} onClose={() => setGuideOpen(false)} />
    </div>
  );
}
