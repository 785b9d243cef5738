/*
 * Tells the coach which packages have run out, and opens a sheet for extending the one that is
 * pressed. expiryNews picks the contracts from the store's slices and the current minute, and
 * pairs each with its client, a snooze key and an end of snooze. Hiding the card writes those
 * snoozes and leaves the contracts as they are.
 */
import { formatDayMonth } from '@/core/dates/dateTexts';
import { useMinute } from '@/core/dates/useClock';
import { formatSessionCount } from '@/core/text/plural';
import { type ExpiredContract, expiryNews } from '@/model/money/packages/expiredPackages';
import { useAppActions, useAppSlices } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { lazySheet } from '@/ui/dialogs/lazySheet';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { SectionCard } from '@/ui/layout/SectionCard';
import { PersonRow } from './PersonRow';

/**
 * The import sits inside the callback, so the sheet's code is not loaded along with this card. The
 * module has a named export, which is why it is picked out by hand.
 */
const ExtendExpirySheet = lazySheet(async () => (await import('@/money/cockpit/ExtendExpirySheet')).ExtendExpirySheet);
/**
 * Holds what expiryNews reads. The snoozes belong here too, so that the card can react when hide
 * writes them.
 */
const SLICES = ['activeContracts', 'clients', 'attentionSnooze'] as const;

/** What the application has closed by itself, and the way back. */
export function ExpiredPackagesCard() {
  const news = expiryNews(useAppSlices(SLICES), useMinute());
  const { snoozeAttentionItem } = useAppActions();
  const sheet = useRecordSheet<ExpiredContract>();

  function hide() {
    // Each entry has its own key and term, so a package that expires later comes under another key
    // and is not hidden by this press.
    for (const { snoozeKey, until } of news) snoozeAttentionItem(snoozeKey, until);
  }

  // The sheet stands outside the condition on news. Extending the last package empties the list,
  // and a sheet inside the card would vanish at once instead of closing.
  return (
    <>
      {news.length > 0 && (
        <SectionCard icon="calendarClock" title="Срок пакета вышел" count={news.length} testId="expired-packages">
          <p className="small muted">Пакеты закрыты, остаток сгорел. Нажмите на клиента, чтобы вернуть ему занятия.</p>
          {news.map(({ contract, client }) => (
            <PersonRow
              key={contract.id}
              client={client}
              title={client.name}
              note={`Сгорело ${formatSessionCount(contract.sessionsLeft)} · пакет действовал до ${formatDayMonth(contract.expiryDate)}`}
              data-testid={`expired-package-${contract.id}`}
              onClick={() => sheet.show(contract)}
            />
          ))}
          <div className="stack">
            <Button variant="ghost" size="sm" data-testid="expired-packages-seen" onClick={hide}>
              Понятно
            </Button>
          </div>
        </SectionCard>
      )}
      {sheet.record && <ExtendExpirySheet open={sheet.open} contract={sheet.record} onClose={sheet.close} />}
    </>
  );
}
