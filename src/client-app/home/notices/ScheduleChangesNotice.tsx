/*
 * Compares the schedule the client last saw with the present one and lists the differences until
 * he confirms them. The seen schedule starts from storage, is held in state and is written back by
 * an effect whenever it changes. Confirming makes the upcoming slots the new seen ones, which
 * leaves the next comparison nothing old to report.
 */
import { useEffect, useState } from 'react';
import { loadSeenSchedule, saveSeenSchedule } from '@/client-app/home/homeMemory';
import { NoticeCard } from '@/client-app/home/NoticeCard';
import { sameValue } from '@/core/fields';
import type { LinkedBundle } from '@/model/client-app/clientBundle';
import { clientSlots, collapseDigestLines, diffSeenSchedule, knownSlots } from '@/model/notices/scheduleChanges';
import type { LocalDate } from '@/model/records/values';
import { Button } from '@/ui/controls/Button';

/** What the coach has changed in the client's coming sessions since he last looked. */
export function ScheduleChangesNotice({ data, today }: { readonly data: LinkedBundle; readonly today: LocalDate }) {
  const { sessions, bookingRequests } = data;
  const clientId = data.client.id;
  const upcoming = clientSlots(sessions, clientId, today);
  // On a first visit nothing is stored, so the present schedule becomes the baseline and is not
  // reported as a change.
  const [seen, setSeen] = useState(() => loadSeenSchedule(clientId) ?? upcoming);
  const comparison = { seen, sessions, bookingRequests, todayISO: today, clientId };
  const changes = diffSeenSchedule(comparison);

  // While there is nothing to tell, what he has seen follows the schedule silently.
  const seenNow = changes.length === 0 ? upcoming : knownSlots(comparison);
  // Setting state during render makes React render again at once. The comparison by value ends
  // that loop; comparing references would not if the slots are built anew each time.
  if (!sameValue(seen, seenNow)) setSeen(seenNow);
  useEffect(() => saveSeenSchedule(clientId, seen), [clientId, seen]);

  if (changes.length === 0) return null;
  return (
    <NoticeCard icon="calendarMove" tone="warning" title="Тренер изменил расписание" testId="client-schedule-changes">
      <ul className="stack stack--tight">
        {[...new Set(collapseDigestLines(changes))].map((line) => (
          <li key={line}>{line}</li>
        ))}
      </ul>
      <Button variant="secondary" data-testid="client-schedule-changes-ok" onClick={() => setSeen(upcoming)}>
        Понятно
      </Button>
    </NoticeCard>
  );
}
