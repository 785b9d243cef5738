/*
 * Draws a card with one row per milestone worked out from the sessions and today's date. A
 * milestone that has hits shows a tick, and one without shows its best count against the target.
 * The rows keep the order in which the model returns them.
 */
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { MILESTONE_SPANS, milestones, milestoneText } from '@/model/statistics/milestones';
import { Amount } from '@/money/figures/Figures';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { StatsSection } from './StatsSection';

/** Absent before the first held workout. */
export function MilestonesSection({
  sessions,
  today,
}: {
  readonly sessions: readonly Session[];
  readonly today: LocalDate;
}) {
  const list = milestones(sessions, today);
  // `every` is also true for an empty list, so that draws nothing either. Past this line at least
  // one milestone has a `best`, but others may lack it, which is why a row falls back to a count
  // of 0.
  if (list.every(({ best }) => !best)) return null;
  return (
    <StatsSection title="Вехи" badge="за всё время" testId="stats-milestones">
      <div>
        {list.map((milestone) => {
          const { key, target, hits, best } = milestone;
          return (
            <ListRow
              key={key}
              data-testid={`stats-milestone-${key}`}
              trailing={
                hits.length > 0 ? <Amount tone="good">✓</Amount> : <Amount>{`${best?.count ?? 0} / ${target}`}</Amount>
              }
            >
              <RowText
                title={`${target} тренировок за ${MILESTONE_SPANS[key]}`}
                note={milestoneText(milestone, today)}
              />
            </ListRow>
          );
        })}
      </div>
    </StatsSection>
  );
}
