/*
 * Reminds a client to add a body composition analysis while the current month has none. The
 * reminder can be switched off per client through homeMemory.
 */
import { useState } from 'react';
import { loadBodyCompReminder } from '@/client-app/home/homeMemory';
import { NoticeCard } from '@/client-app/home/NoticeCard';
import { hasAnalysisThisMonth } from '@/model/body/analyses';
import type { BodyCompositionAnalysis } from '@/model/records/body';
import type { LocalDate } from '@/model/records/values';
import { Button } from '@/ui/controls/Button';

interface BodyCompReminderNoticeProps {
  readonly clientId: string;
  readonly analyses: readonly BodyCompositionAnalysis[];
  readonly today: LocalDate;
  /**
   * The key is required although its value may be undefined, so a caller has to decide. Undefined
   * keeps the reminder and drops only the button.
   */
  readonly onUpload: (() => void) | undefined;
}

export function BodyCompReminderNotice({ clientId, analyses, today, onUpload }: BodyCompReminderNoticeProps) {
  // Read once per mount and kept without a setter, so a changed setting is picked up when the
  // notice is mounted again.
  const [on] = useState(() => loadBodyCompReminder(clientId));
  if (!on || hasAnalysisThisMonth(analyses, today)) return null;
  return (
    <NoticeCard icon="chart" tone="info" title="Пора сделать анализ состава тела" testId="client-bodycomp-reminder">
      <p className="small muted">
        В этом месяце анализа ещё нет. Загрузите его сами или отдайте лист тренеру — напоминание исчезнет.
      </p>
      {onUpload && (
        <Button variant="secondary" data-testid="client-bodycomp-reminder-upload" onClick={onUpload}>
          Загрузить анализ
        </Button>
      )}
    </NoticeCard>
  );
}
