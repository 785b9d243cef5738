/*
 * Picks at most one unseen achievement when it mounts and shows it in a sheet. Everything the
 * sheet needs, including the log and the date, is frozen in that first decision.
 */
import { useEffect, useState } from 'react';
import { loadSeenAchievements, saveSeenAchievements } from '@/body/progress/seenAchievements';
import { todayLocalDate } from '@/core/dates/localDate';
import { pickNewAchievement } from '@/model/achievements/newAchievements';
import type { LinkedBundle } from '@/model/client-app/clientBundle';
import { clientAchievements, clientTrainingLog } from '@/model/client-app/trainingLog';
import { Button } from '@/ui/controls/Button';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';
import { AchievementDetails } from './AchievementDetails';

/** Celebrates one achievement that he has not seen yet. It decides once: later data do not open it again. */
export function NewAchievementPopup({ data }: { readonly data: LinkedBundle }) {
  const [{ show, seen, log, today, clientId }] = useState(() => decide(data));
  const [open, setOpen] = useState(true);
  // Runs on mount, before the client presses anything, and also when there is nothing to show,
  // because it stands above the early return. Closing the sheet therefore saves nothing.
  useEffect(() => saveSeenAchievements(clientId, seen), [clientId, seen]);

  if (!show) return null;
  return (
    <BottomSheet open={open} title="Новое достижение" onClose={() => setOpen(false)}>
      <div className="stack">
        <AchievementDetails achievement={show} log={log} today={today} />
        <Button size="lg" data-testid="achievement-new-ok" onClick={() => setOpen(false)}>
          Отлично
        </Button>
      </div>
    </BottomSheet>
  );
}

/**
 * Only reads, and leaves saving to the effect, so React may call it twice in development without
 * marking anything as seen. One `today` serves the choice, the log and the details.
 */
function decide(data: LinkedBundle) {
  const today = todayLocalDate();
  const clientId = data.client.id;
  const choice = pickNewAchievement(clientAchievements(data, today), loadSeenAchievements(clientId), today);
  return { ...choice, log: clientTrainingLog(data, today).log, today, clientId };
}
