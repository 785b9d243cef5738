/*
 * Suggests steps that could bring more money and gives each a card with its gain, its reasoning
 * and one action. The levers are calculated from the input and the month's figures; a tap on a
 * card passes its action to a single handler, which either leaves the screen or opens the shared
 * client sheet.
 */
import { Fragment, useMemo, useState } from 'react';
import type { LocalDate } from '@/model/records/values';
import { type GrowthLever, growthLevers, type LeverAction } from '@/model/statistics/growthLevers';
import type { PeriodStats } from '@/model/statistics/periodStats';
import type { StatsInput } from '@/model/statistics/statsInput';
import { Amount, Well } from '@/money/figures/Figures';
import { Button } from '@/ui/controls/Button';
import { phrase } from '@/ui/controls/Phrase';
import { ProgressBar } from '@/ui/controls/ProgressBar';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { Icon } from '@/ui/icons/Icon';
import { ProfileRowIcon } from '@/ui/layout/ProfileRowIcon';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';
import { LeverClientsSheet, type LeverSheet, morningOfferSheet } from './LeverClientsSheet';
import { StatsSection } from './StatsSection';
import './GrowthPointsSection.css';

/**
 * Also the threshold for the toggle: 3 levers show without a button, while 5 show three cards and
 * a button with the number 5.
 */
const GROWTH_POINTS_VISIBLE = 3;

/**
 * Indexed by the key of a lever, so a new kind of lever needs an icon here before LeverCard
 * type-checks.
 */
const LEVER_ICONS = {
  cancels: 'repeat',
  first: 'package',
  morning: 'clock',
  price: 'trend',
  split: 'clients',
} as const;

/**
 * Translates the tones of the model into those of the progress bar; a new tone has to be added
 * here as well.
 */
const BAR_TONES = { good: 'success', bad: 'danger', muted: 'muted' } as const;

interface GrowthPointsSectionProps {
  readonly input: StatsInput;
  readonly today: LocalDate;
  readonly month: PeriodStats;
}

/** What would bring more money, from the coach's own figures. Absent without a suggestion. */
export function GrowthPointsSection({ input, today, month }: GrowthPointsSectionProps) {
  const levers = useMemo(() => growthLevers(input, today, month), [input, today, month]);
  const { onNavigate, onOpenSettings } = useCoachNavigation();
  // When it is true, the slice below gets undefined as its end, which means the whole list.
  const [expanded, setExpanded] = useState(false);
  const sheet = useRecordSheet<LeverSheet>();
  // Must stay below the hooks: the list can become empty or fill up between renders, and the
  // number of hooks may not change with it.
  if (levers.length === 0) return null;

  // Two kinds of action navigate away and two open the sheet over this screen. A «clients» action
  // already has the shape the sheet needs and goes in as it is; a «morning» action carries only
  // clients and days, so the title and the message are added first.
  function act(action: LeverAction) {
    switch (action.kind) {
      case 'calendar':
        return onNavigate('calendar');
      case 'services':
        return onOpenSettings('services');
      case 'clients':
        return sheet.show(action);
      case 'morning':
        return sheet.show(morningOfferSheet(action.clients, action.days));
    }
  }

  return (
    <StatsSection
      title="Точки роста"
      badge="что даст больше денег"
      badgeVariant="accent"
      foot="Оценка — за один шаг, из ваших чисел за последние месяцы. Это подсказка, не обещание."
      testId="stats-growth"
    >
      {levers.slice(0, expanded ? undefined : GROWTH_POINTS_VISIBLE).map((lever) => (
        <LeverCard key={lever.key} lever={lever} onAct={() => act(lever.action)} />
      ))}
      {levers.length > GROWTH_POINTS_VISIBLE && (
        <Button
          variant="ghost"
          size="sm"
          aria-expanded={expanded}
          data-testid="stats-growth-more"
          onClick={() => setExpanded(!expanded)}
        >
          {expanded ? 'Свернуть' : `Все точки роста · ${levers.length}`}
        </Button>
      )}
      <LeverClientsSheet sheet={sheet} />
    </StatsSection>
  );
}

/**
 * Keeps no state and knows nothing of what its button does: the parent binds the action to the
 * lever.
 */
function LeverCard({ lever, onAct }: { readonly lever: GrowthLever; readonly onAct: () => void }) {
  // The bars are optional, and their share is a fraction, so 0.45 fills 45 percent. The terms read
  // as a product: each one after the first gets a multiplication sign in front.
  const { key, title, valueText, unit, note, bars, terms, actionLabel } = lever;
  return (
    <Well testId={`stats-lever-${key}`}>
      <div className="row">
        <ProfileRowIcon name={LEVER_ICONS[key]} tone="primary" size={16} />
        <b className="grow">{title}</b>
        <p className="lever__gain">
          <Amount tone="good">{valueText}</Amount>
          {unit}
        </p>
      </div>
      <p className="small muted">{phrase(note)}</p>
      {bars && (
        <div className="lever__bars">
          {bars.map(({ label, value, share, tone }) => (
            <Fragment key={label}>
              <span className="muted">{label}</span>
              <ProgressBar percent={Math.round(share * 100)} tone={BAR_TONES[tone]} />
              <b>{value}</b>
            </Fragment>
          ))}
        </div>
      )}
      <p className="lever__terms">
        {terms.map(({ icon, value, label }, index) => (
          <span key={icon} className="lever__term">
            {index > 0 && '×'}
            <Icon name={icon} size={14} />
            <b>{value}</b> {label}
          </span>
        ))}
      </p>
      <Button variant="link" className="lever__action" data-testid={`stats-lever-action-${key}`} onClick={onAct}>
        {actionLabel}
        <Icon name="chevron" size={16} />
      </Button>
    </Well>
  );
}
