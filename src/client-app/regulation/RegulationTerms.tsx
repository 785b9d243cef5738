/*
 * Lays out a policy as cards: the two cancellation rules first, then whatever the caller passes as
 * children, then the extra clauses and the titles of those no longer in force. The policy supplies
 * the content and the changes supply the marks, so the same layout serves with or without
 * differences to point out. Clause codes from both are looked up in the shared catalogue before
 * they are drawn.
 */
import type { ReactNode } from 'react';
import { REGULATION_CLAUSES } from '@/model/regulation/clauses';
import type { ClauseNumbers } from '@/model/regulation/clauseTexts';
import { formatHoursLimit, lateCancellationRuleLabel } from '@/model/regulation/lateCancellation';
import type { PolicySnapshot } from '@/model/regulation/policyVersions';
import type { RegulationChanges } from '@/model/regulation/regulationChanges';
import { ClauseCard, ClauseCardList } from '@/people/regulation/ClauseCard';
import { Badge } from '@/ui/controls/Badge';
import { SectionCard } from '@/ui/layout/SectionCard';

interface RegulationTermsProps {
  /**
   * The policy is also handed to the clause list as the source of the numbers in the clause texts,
   * which is why its type must include ClauseNumbers.
   */
  readonly policy: PolicySnapshot & ClauseNumbers;
  readonly changes: RegulationChanges;
  /** Stands between the rules of cancellation and the other clauses. */
  readonly children?: ReactNode;
}

const CHANGED = (
  <Badge variant="warning" size="sm">
    Изменено
  </Badge>
);
const NEW = (
  <Badge variant="info" size="sm">
    Новое
  </Badge>
);

/** The coach's rules as a client reads them, with a mark on what he has not accepted yet. */
export function RegulationTerms({ policy, changes, children }: RegulationTermsProps) {
  // Zero is printed without the preposition "за", because its text is not a length of time before
  // the start.
  const hours = policy.cancellationWindowHours;
  // An added clause is marked as new before the check for a change, so a code found in both lists
  // gets the "Новое" badge alone.
  const enabled = clausesOf(policy.enabledClauses);
  const removed = clausesOf(changes.removedClauses);
  return (
    <>
      <SectionCard title="Отмена" testId="client-regulation-cancel">
        <ul className="clause-cards">
          <ClauseCard
            icon="clock"
            tone="cancel-window"
            title="Бесплатная отмена"
            badge={changes.cancellationWindowHours && CHANGED}
            text={hours === 0 ? formatHoursLimit(hours) : `за ${formatHoursLimit(hours)}`}
          />
          <ClauseCard
            icon="warning"
            tone="late-cancel"
            title="Поздняя отмена"
            badge={changes.lateCancellationRule && CHANGED}
            text={lateCancellationRuleLabel(policy.lateCancellationRule)}
          />
        </ul>
      </SectionCard>
      {children}
      {enabled.length > 0 && (
        <SectionCard title="Дополнительные условия" testId="client-regulation-clauses">
          <ClauseCardList
            clauses={enabled}
            numbers={policy}
            badge={({ code }) =>
              changes.addedClauses.includes(code) ? NEW : changes.changedClauses.includes(code) && CHANGED
            }
          />
        </SectionCard>
      )}
      {removed.length > 0 && (
        <SectionCard title="Больше не действует">
          <p className="muted">{removed.map(({ title }) => title).join(' · ')}</p>
        </SectionCard>
      )}
    </>
  );
}

/**
 * Filtering the catalogue rather than mapping the codes keeps the catalogue's order, drops codes
 * it doesn't know and ignores repeats. Codes ["b", "a", "b"] give a and b once each, in the order
 * the catalogue has them.
 */
function clausesOf(codes: readonly string[]) {
  return REGULATION_CLAUSES.filter(({ code }) => codes.includes(code));
}
