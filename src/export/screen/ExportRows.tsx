/*
 * Shows a row that opens the workbook page and, when there are workouts to export, a row that
 * builds activity files and delivers them. A successful delivery adds a third row, which opens the
 * import page where those files are to be uploaded.
 */
import { useMemo, useState } from 'react';
import { readBuildSetting } from '@/core/config/buildSettings';
import { openExternalLink } from '@/core/telegram/telegramLinks';
import { buildFitFiles } from '@/export/fit/fitFiles';
import type { TrainingSource } from '@/model/export/exportSource';
import { collectFitWorkouts } from '@/model/export/fitWorkouts';
import { Card } from '@/ui/controls/Card';
import { TAP_GUARD_MS } from '@/ui/dialogs/tapGuard';
import { useSaving } from '@/ui/forms/useSaving';
import { LinkRow } from '@/ui/layout/LinkRow';
import { useExportFileDelivery } from './useExportFileDelivery';

/**
 * `||` rather than `??`, so that an empty setting also falls back. The value has to be an absolute
 * address: `new URL` throws on a relative one, and that would happen while the card is rendered.
 */
const FIT_IMPORT_URL = readBuildSetting('VITE_FIT_IMPORT_URL') || 'https://connect.garmin.com/modern/import-data';

/** The card of the client's profile that leads to both kinds of file. */
export function ExportRows({
  data,
  onOpenWorkbook,
}: {
  readonly data: TrainingSource;
  readonly onOpenWorkbook: () => void;
}) {
  // Decides only whether the Garmin row is shown; the files themselves are not built until the
  // tap.
  const hasWorkouts = useMemo(() => collectFitWorkouts(data).length > 0, [data]);
  const deliver = useExportFileDelivery('Не удалось выгрузить файлы для Garmin');
  const { saving, save } = useSaving();
  // Never goes back to false, so the import link stays even if a later export is cancelled or
  // fails.
  const [delivered, setDelivered] = useState(false);

  // Runs inside `save`, so the pause at the end belongs to the same promise as the delivery. It
  // comes after `setDelivered`, and so does not hold back the import link.
  async function exportActivities() {
    if (await deliver(buildFitFiles(data))) setDelivered(true);
    // The second tap of a double tap is still to come.
    await new Promise((resolve) => setTimeout(resolve, TAP_GUARD_MS));
  }

  return (
    <Card variant="flat-list" data-testid="client-export">
      <LinkRow
        icon="download"
        tone="success"
        title="Мои данные в Excel"
        note="Финансы, тренировки, здоровье — одним файлом"
        testId="client-export-excel"
        onClick={onOpenWorkbook}
      />
      {hasWorkouts && (
        <LinkRow
          icon="clock"
          tone="info"
          title="Для часов Garmin"
          note={saving ? 'Сохраняю…' : `Загрузить на ${new URL(FIT_IMPORT_URL).host}`}
          testId="client-export-garmin"
          onClick={() => save(exportActivities)}
        />
      )}
      {delivered && (
        <LinkRow
          icon="link"
          tone="info"
          title="Открыть Garmin Connect"
          note="«Импорт данных» — сохранённые файлы"
          testId="client-export-garmin-open"
          onClick={() => openExternalLink(FIT_IMPORT_URL)}
        />
      )}
    </Card>
  );
}
