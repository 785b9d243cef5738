/*
 * Shows clients ranked for the month, for the year or by points. The chosen mode, the store slices
 * and today's date go into `clientRating`, which returns rows with place, value, badge and
 * progress already worked out; the page formats them and opens a client on a tap. The note above
 * the list follows the same mode.
 */
import { useLayoutEffect, useState } from 'react';
import { useToday } from '@/core/dates/useClock';
import { clientRating, type RatingMode, ratingNote, ratingPeriod } from '@/model/rewards/clientRating';
import { formatHoursShort, rewardPeriodName } from '@/model/rewards/rewardTexts';
import { useAppSlices } from '@/state/store/storeHooks';
import { Badge } from '@/ui/controls/Badge';
import { Card } from '@/ui/controls/Card';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { phrase } from '@/ui/controls/Phrase';
import { ProgressBar } from '@/ui/controls/ProgressBar';
import { SegmentedControl } from '@/ui/controls/SegmentedControl';
import { BackButton } from '@/ui/dialogs/BackButton';
import { ClientAvatar } from '@/ui/layout/ClientAvatar';
import { EmptyState } from '@/ui/layout/EmptyState';
import { Page, PageHeader } from '@/ui/layout/Page';
import './ClientRatingPage.css';

/**
 * Defined outside the component so that `useAppSlices` receives the same array on each render. A
 * slice that the rating comes to depend on has to be named here.
 */
const SLICES = ['clients', 'sessions', 'rewardRules', 'rewardGrants'] as const;

interface ClientRatingPageProps {
  readonly onBack: () => void;
  readonly onOpenClient: (clientId: string) => void;
}

export function ClientRatingPage({ onBack, onOpenClient }: ClientRatingPageProps) {
  const today = useToday();
  // Opens on the month. The mode is local, so leaving the page and coming back starts from the
  // month again.
  const [mode, setMode] = useState<RatingMode>('month');
  const books = useAppSlices(SLICES);
  // Worked out anew on each render, so the rows can't lag behind the mode, the books or the date.
  const rows = clientRating(mode, books, today);
  // Runs once, before the first paint, so the page doesn't flash at the scroll position of the
  // screen before it. 'instant' overrides a smooth scroll set in the styles, and `void` makes the
  // effect return undefined, since React takes a returned value for a cleanup function.
  useLayoutEffect(() => void window.scrollTo({ top: 0, behavior: 'instant' }), []);

  // A badge takes the place of the hours at the end of a row and also turns the bar to the success
  // tone. `progress` is a fraction, so 0.456 is drawn as 46 percent.
  return (
    <Page narrow data-testid="rewards-rating">
      <BackButton to="Клиенты" onClick={() => onBack()} />
      <PageHeader title="Рейтинг" />
      <SegmentedControl
        label="За что место"
        value={mode}
        options={[
          { value: 'month', label: rewardPeriodName(ratingPeriod('month', today)), testId: 'rating-month' },
          { value: 'year', label: rewardPeriodName(ratingPeriod('year', today)), testId: 'rating-year' },
          { value: 'points', label: 'Баллы', testId: 'rating-points' },
        ]}
        onChange={setMode}
      />
      <p className="small muted">
        {phrase(`${ratingNote(mode, books.rewardRules, today)}. Клиенты этот список не видят.`)}
      </p>
      {rows.length === 0 ? (
        <EmptyState icon="trophy" title="Нет активных клиентов." />
      ) : (
        <Card variant="flat-list">
          {rows.map(({ client, place, value, badge, note, progress }) => (
            <ListRow
              key={client.id}
              className="rating-row"
              leading={
                <>
                  <span className="rating-row__place">{place}</span>
                  <ClientAvatar client={client} size="sm" />
                </>
              }
              trailing={badge ? <Badge variant="success">{badge}</Badge> : formatHoursShort(value)}
              data-testid={`rating-row-${client.id}`}
              onClick={() => onOpenClient(client.id)}
            >
              <RowText title={client.name} note={note} />
              <ProgressBar percent={Math.round(progress * 100)} tone={badge ? 'success' : 'accent'} />
            </ListRow>
          ))}
        </Card>
      )}
    </Page>
  );
}
