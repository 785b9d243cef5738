/*
 * Shows a row that leads to the history with a former coach, and words how that link ended. The
 * wording is exported because the opened screen repeats it under its header.
 */
import { formatPastDate } from '@/core/dates/dateTexts';
import { toLocalDateFromIso } from '@/core/dates/localDate';
import { useToday } from '@/core/dates/useClock';
import type { LocalDate } from '@/model/records/values';
import type { PastHistory } from '@/persistence/client/myPastHistory';
import { LinkRow } from '@/ui/layout/LinkRow';

/**
 * An empty coach name falls back to the general title, just as a missing one does.
 */
export function PastCoachRow({ history, onOpen }: { readonly history: PastHistory; readonly onOpen: () => void }) {
  return (
    <LinkRow
      icon="clock"
      tone="neutral"
      title={history.coachName ? `У прежнего тренера: ${history.coachName}` : 'У прежнего тренера'}
      note={pastCoachEndText(history, useToday())}
      testId="client-past-coach-row"
      onClick={onOpen}
    />
  );
}

export function pastCoachEndText({ reason, endedAt }: PastHistory, today: LocalDate): string {
  // Any reason other than 'lost' reads as a move to another coach, so a new reason needs its own
  // branch here.
  const how = reason === 'lost' ? 'Связь прервалась' : 'Вы перешли к другому тренеру';
  return `${how} ${formatPastDate(toLocalDateFromIso(endedAt), today)}`;
}
