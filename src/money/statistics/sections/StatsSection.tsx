/*
 * Gives the statistics sections their common frame: a card with a heading row, the section's own
 * content and an optional footnote.
 */
import type { ReactNode } from 'react';
import { Badge, type BadgeVariant } from '@/ui/controls/Badge';
import { Card } from '@/ui/controls/Card';
import './StatsSection.css';

interface StatsSectionProps {
  readonly title: string;
  /**
   * An empty string counts as no badge, just like undefined. Nothing here chooses between the
   * badge and `action`: if both are passed, both are drawn.
   */
  readonly badge?: string | undefined;
  readonly badgeVariant?: BadgeVariant | undefined;
  /** A small button in the place of the badge. */
  readonly action?: ReactNode;
  /** The small print. */
  readonly foot?: string | undefined;
  /**
   * Lands on the card itself, so tests find the whole section by it.
   */
  readonly testId: string;
  readonly children: ReactNode;
}

export function StatsSection({ title, badge, badgeVariant, action, foot, testId, children }: StatsSectionProps) {
  return (
    <Card variant="section" data-testid={testId}>
      <div className="stats-section__head">
        <h2 className="card-title">{title}</h2>
        {badge && <Badge variant={badgeVariant}>{badge}</Badge>}
        {action}
      </div>
      {children}
      {foot && <p className="stats-section__foot">{foot}</p>}
    </Card>
  );
}
