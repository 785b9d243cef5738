/*
 * Switches the coach's finance page between payments and statistics. The overview is computed from
 * the store slices named below and today's date; when it is empty, an invitation to the client
 * list replaces both views and the switch. The chosen view is kept in state and written to browser
 * storage. StatsScreen can hide the heading and the switch through the shared totalsOpen flag, and
 * can send the coach to the payments view.
 */
import { useMemo, useState } from 'react';
import { useToday } from '@/core/dates/useClock';
import { createBrowserStorage } from '@/core/storage/keyValueStorage';
import { computeFinanceOverview } from '@/model/money/finance/financeOverview';
import { StatsScreen } from '@/money/statistics/StatsScreen';
import { useAppSlices } from '@/state/store/storeHooks';
import { Card } from '@/ui/controls/Card';
import { SegmentedControl } from '@/ui/controls/SegmentedControl';
import { EmptyState } from '@/ui/layout/EmptyState';
import { Page } from '@/ui/layout/Page';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';
import { FinanceClaimsSection } from './FinanceClaimsSection';
import { type FinanceView, readFinanceView, writeFinanceView } from './financeView';
import { PaymentsView } from './PaymentsView';
import './FinanceScreen.css';

const SLICES = ['clients', 'activeContracts', 'payments', 'contractEvents', 'programPurchases'] as const;

const VIEWS = [
  { value: 'payments', label: 'Оплаты и долги', testId: 'finance-view-payments', usage: 'tap:finance.payments' },
  { value: 'stats', label: 'Статистика', testId: 'finance-view-stats', usage: 'tap:finance.stats' },
] as const;

const storage = createBrowserStorage();

export function FinanceScreen() {
  const books = useAppSlices(SLICES);
  const today = useToday();
  const { onNavigate } = useCoachNavigation();
  // The initializer function makes React read storage on mount only; anything stored other than
  // 'stats' opens payments.
  const [view, setView] = useState(() => readFinanceView(storage));
  const [totalsOpen, setTotalsOpen] = useState(false);
  const overview = useMemo(() => computeFinanceOverview(books, today), [books, today]);
  const heading = <h1 className="visually-hidden">Финансы</h1>;

  // A change of view goes through here, so that state and storage agree and the new view starts at
  // the top instead of at the old scroll position.
  function show(next: FinanceView) {
    setView(next);
    writeFinanceView(storage, next);
    window.scrollTo(0, 0);
  }

  // Claims come from their own slice, outside SLICES, so a reported payment can be waiting even
  // while the overview is empty; that is why the claims section is rendered here as well.
  if (overview.isEmpty) {
    return (
      <Page data-testid="finance-screen">
        {heading}
        <FinanceClaimsSection />
        <Card data-testid="finance-empty">
          <EmptyState
            icon="wallet"
            title="Пока нечего считать"
            description="Оформите клиенту пакет в его карточке — здесь появятся долги, предоплаты и оплаты за месяц."
            actionLabel="К клиентам"
            onAction={() => onNavigate('clients')}
          />
        </Card>
      </Page>
    );
  }
  return (
    <Page data-testid="finance-screen">
      {!totalsOpen && (
        <>
          {heading}
          <SegmentedControl
            label="Вид «Финансов»"
            className="finance-switch"
            options={VIEWS}
            value={view}
            onChange={show}
          />
        </>
      )}
      {view === 'payments' ? (
        <PaymentsView overview={overview} today={today} />
      ) : (
        <StatsScreen
          today={today}
          totalsOpen={totalsOpen}
          onTotalsOpen={setTotalsOpen}
          onShowClaims={() => show('payments')}
        />
      )}
    </Page>
  );
}
