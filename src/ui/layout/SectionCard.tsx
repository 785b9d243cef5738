import type { ReactNode } from 'react';
import { classNames } from '@/ui/classNames';
import { Badge } from '@/ui/controls/Badge';
import { Button } from '@/ui/controls/Button';
import { phrase } from '@/ui/controls/Phrase';
import { Icon } from '@/ui/icons/Icon';
import type { IconName } from '@/ui/icons/iconSet';
import '@/ui/controls/Card.css';
import './SectionCard.css';

interface SectionCardProps {
  readonly icon?: IconName | undefined;
  readonly title: string;
  /** Of the heading, for a card that stands under other headings. */
  readonly level?: 2 | 3 | 4 | undefined;
  readonly count?: number | undefined;
  /** Stands at the heading's end, where there is no action: a `Badge` with words. */
  readonly badge?: ReactNode;
  /** Quiet words at the heading's end, where there is no action. */
  readonly note?: string | undefined;
  readonly action?: { readonly label: string; readonly onClick: () => void; readonly testId?: string } | undefined;
  readonly className?: string | undefined;
  readonly testId?: string | undefined;
  readonly children?: ReactNode;
}

/** A card with a heading and, at the heading's end, the way to see more. */
export function SectionCard({
  icon,
  title,
  level = 2,
  count,
  badge,
  note,
  action,
  className,
  testId,
  children,
}: SectionCardProps) {
  const Heading = `h${level}` as const;
  return (
    <section className={classNames('card section-card', className)} data-testid={testId}>
      <div className="section-card__head">
        {icon && <Icon name={icon} size={20} />}
        <Heading className="section-card__title">{title}</Heading>
        {count !== undefined && <Badge size="sm">{count}</Badge>}
        {badge && <span className="section-card__note">{badge}</span>}
        {note && <span className="section-card__note">{phrase(note)}</span>}
        {action && (
          <Button
            variant="link"
            className="section-card__action"
            data-testid={action.testId}
            onClick={() => action.onClick()}
          >
            <span>{phrase(action.label)}</span>
            <Icon name="chevron" size={16} />
          </Button>
        )}
      </div>
      {children}
    </section>
  );
}
