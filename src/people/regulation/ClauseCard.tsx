/*
 * Draws the coach's rules as cards with an icon, a title and a text. The list builds the text of
 * each clause from the clause and the shared numbers, then passes it to the card, which knows
 * nothing of clauses and can also show a rule put together by its caller.
 */
import type { ReactNode } from 'react';
import type { RegulationClause } from '@/model/regulation/clauses';
import { type ClauseNumbers, clauseText } from '@/model/regulation/clauseTexts';
import { Icon } from '@/ui/icons/Icon';
import type { IconName } from '@/ui/icons/iconSet';
import './ClauseCard.css';

interface ClauseCardProps {
  readonly icon: IconName;
  readonly code?: string | undefined;
  /**
   * Reaches the markup only as `data-tone`. Without a value React leaves the attribute out, as it
   * does for `code`; the list below gives no tone.
   */
  readonly tone?: 'cancel-window' | 'late-cancel' | undefined;
  readonly title: string;
  readonly badge?: ReactNode;
  readonly text: string;
  readonly testId?: string | undefined;
}

/** One rule of the coach: an item of a list with the class `clause-cards`. */
export function ClauseCard({ icon, code, tone, title, badge, text, testId }: ClauseCardProps) {
  return (
    <li className="clause-card" data-clause={code} data-tone={tone} data-testid={testId}>
      <span className="clause-card__icon">
        <Icon name={icon} size={24} />
      </span>
      <div className="grow">
        <p className="clause-card__title">
          {title} {badge}
        </p>
        <p className="small muted">{text}</p>
      </div>
    </li>
  );
}

interface ClauseCardListProps {
  readonly clauses: readonly RegulationClause[];
  readonly numbers: ClauseNumbers;
  /**
   * Called once for each clause, to put something beside its title.
   */
  readonly badge?: ((clause: RegulationClause) => ReactNode) | undefined;
}

/**
 * The clause's code is also the React key, so it must not repeat within one list.
 */
export function ClauseCardList({ clauses, numbers, badge }: ClauseCardListProps) {
  return (
    <ul className="clause-cards">
      {clauses.map((clause) => (
        <ClauseCard
          key={clause.code}
          icon={clause.icon}
          code={clause.code}
          title={clause.title}
          badge={badge?.(clause)}
          text={clauseText(clause, numbers)}
          testId={`clause-card-${clause.code}`}
        />
      ))}
    </ul>
  );
}
