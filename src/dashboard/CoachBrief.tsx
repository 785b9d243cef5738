/*
 * Draws a card of advice for the day, each item with its client's name and one button. The items
 * are built from the store's slices and the attention queue, then thinned by the day's next
 * session. The button leads either to the client or, through the caller's handler, to the
 * session's workout. With no items left, nothing is drawn.
 */
import { useMemo } from 'react';
import { PriorityMark } from '@/clients/signals/PriorityMark';
import type { AttentionPrefs } from '@/model/attention/attentionPrefs';
import { BRIEF_SLICES, buildCoachBrief } from '@/model/attention/coachBrief';
import { nextSessionOfDay } from '@/model/dashboard/dayAgenda';
import type { LocalDate } from '@/model/records/values';
import { byId } from '@/model/slices/sliceIndex';
import { useAppSelector, useAppSlices } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { SectionCard } from '@/ui/layout/SectionCard';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';
import { useAttentionQueues } from './attention/useAttention';
import './CoachBrief.css';

interface CoachBriefProps {
  readonly today: LocalDate;
  readonly prefs: AttentionPrefs;
  /**
   * Gets the session's id from items whose action is anything but opening the client.
   */
  readonly onStartWorkout: (sessionId: string) => void;
}

/** The advice about the next session's client stands on that session's own card. */
export function CoachBrief({ today, prefs, onStartWorkout }: CoachBriefProps) {
  const { onNavigateToClient } = useCoachNavigation();
  const books = useAppSlices(BRIEF_SLICES);
  // Needed for the names alone, so a renamed client shows at once without the advice being built
  // again on this account.
  const clients = useAppSelector((state) => state.clients);
  const { home } = useAttentionQueues(prefs);
  const items = useMemo(() => {
    const nextClientId = nextSessionOfDay(books.sessions, today)?.clientId;
    // Drops all items about that client, not just those about the next session. With no session
    // ahead the id is undefined, and no item is dropped for it.
    return buildCoachBrief(books, home, today).filter(({ clientId }) => clientId !== nextClientId);
  }, [books, home, today]);
  // Has to stay below the hooks: React needs them called in the same order at every drawing, also
  // when the list is empty.
  if (items.length === 0) return null;

  // The name is looked up by id at drawing, and «Клиент» stands in when the store has no such
  // client.
  return (
    <SectionCard icon="target" title="На сегодня" testId="coach-brief">
      <ul className="coach-brief">
        {items.map(({ id, clientId, sessionId, category, priority, title, detail, actionType }) => (
          <li key={id} data-category={category} data-testid={`coach-brief-card-${category}`}>
            <PriorityMark priority={priority} />
            <b className="truncate" data-testid={`coach-brief-client-${clientId}`}>
              {byId(clients).get(clientId)?.name ?? 'Клиент'}
            </b>
            <p>{title}</p>
            <p className="small muted">{detail}</p>
            {actionType === 'open_client' ? (
              <Button
                variant="secondary"
                size="sm"
                data-testid={`coach-brief-open-client-${clientId}`}
                onClick={() => onNavigateToClient(clientId)}
              >
                Открыть клиента
              </Button>
            ) : (
              <Button
                variant="secondary"
                size="sm"
                data-testid={`coach-brief-start-workout-${sessionId}`}
                onClick={() => onStartWorkout(sessionId)}
              >
                Открыть тренировку
              </Button>
            )}
          </li>
        ))}
      </ul>
    </SectionCard>
  );
}
