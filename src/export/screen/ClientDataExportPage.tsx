/*
 * Lets the client choose a period and sections, builds the workbook ahead of the tap and hands it
 * over. The bundle and the period give the export data, the data gives the sections that can be
 * filled, and those narrowed by the client's choice give the selection from which the file is
 * made. A tap on the button delivers a finished file at once; an earlier tap only sets `waiting`,
 * and an effect delivers the file when it arrives. After a delivery the done card replaces the
 * form.
 */
import { useEffect, useEffectEvent, useMemo, useState } from 'react';
import { todayLocalDate } from '@/core/dates/localDate';
import { pad2 } from '@/core/text/numbers';
import { workbookFileName } from '@/export/xlsx/writeWorkbook';
import type { LinkedBundle } from '@/model/client-app/clientBundle';
import { buildExportData, type ExportData } from '@/model/export/exportData';
import { EXPORT_SECTION_IDS, type ExportSectionId, exportSectionsWithData } from '@/model/export/exportSections';
import type { ExportPeriod } from '@/model/export/exportSource';
import { Button } from '@/ui/controls/Button';
import { BackButton } from '@/ui/dialogs/BackButton';
import { Page, PageHeader } from '@/ui/layout/Page';
import { DoneCard, FileCard } from './FileCards';
import { PeriodCard } from './PeriodCard';
import { SectionsCard } from './SectionsCard';
import { type DeliveryResult, useExportFileDelivery } from './useExportFileDelivery';
import { useWorkbookFile } from './useWorkbookFile';

interface ClientDataExportPageProps {
  readonly data: LinkedBundle;
  readonly onBack: () => void;
}

export function ClientDataExportPage({ data: bundle, onBack }: ClientDataExportPageProps) {
  // Read once on mount, so the file name and the period's end stay the same if the page is open
  // past midnight.
  const [today] = useState(() => todayLocalDate());
  const [period, setPeriod] = useState<ExportPeriod>({ from: null, to: today });
  // Holds what the client wants, whether or not the period has data for it; `selection` below is
  // the part that can be exported.
  const [chosen, setChosen] = useState<readonly ExportSectionId[]>(EXPORT_SECTION_IDS);
  const [waiting, setWaiting] = useState(false);
  // With its file, so that a refresh of the data does not take the done card away.
  const [delivered, setDelivered] = useState<{ readonly to: NonNullable<DeliveryResult>; readonly file: File }>();
  const deliver = useExportFileDelivery('Не удалось отдать файл. Попробуйте ещё раз');

  // These three memos keep the identity of `data` and `selection` between renders. Without them
  // each render would give `useWorkbookFile` new inputs and start the file again.
  const data = useMemo(() => exportDataOf(bundle, period), [bundle, period]);
  const available = useMemo(() => exportSectionsWithData(data), [data]);
  const selection = useMemo(() => available.filter((id) => chosen.includes(id)), [available, chosen]);
  const fileName = workbookFileName(today);
  const { value: file, failed, reload } = useWorkbookFile(data, selection, fileName);

  // A null result leaves the page as it was: the form stays for another try, and a done card that
  // is already shown keeps its earlier result.
  async function handOver(ready: File) {
    const to = await deliver([ready]);
    if (to) setDelivered({ to, file: ready });
  }

  // An effect event sees the latest `file` without making it a dependency. Clearing `waiting` also
  // turns `isWaitOver` false, so a later wait can trigger the effect again.
  const endWaiting = useEffectEvent(() => {
    setWaiting(false);
    if (file) void handOver(file);
  });
  // A wait ends with a file, a failure or an empty selection; only the first leads to a delivery.
  const isWaitOver = waiting && (file !== undefined || failed || selection.length === 0);
  useEffect(() => {
    if (isWaitOver) endWaiting();
  }, [isWaitOver]);

  return (
    <Page narrow data-testid="client-data-export">
      <BackButton to="Профиль" data-testid="client-data-export-back" onClick={() => onBack()} />
      <PageHeader title="Мои данные в Excel" />
      <p className="muted">
        Один файл: обложка с итогами и по листу на каждый раздел — с графиками и логотипом Kestrova.
      </p>
      {delivered ? (
        <DoneCard {...delivered} selection={selection} onAgain={() => handOver(delivered.file)} onDone={onBack} />
      ) : (
        <>
          <SectionsCard data={data} available={available} chosen={chosen} onChange={setChosen} />
          <PeriodCard data={data} today={today} dataOf={(other) => exportDataOf(bundle, other)} onChange={setPeriod} />
          {selection.length > 0 && <FileCard {...{ selection, fileName, file, failed, waiting }} onRetry={reload} />}
          <Button
            size="lg"
            disabled={selection.length === 0 || waiting || failed}
            data-testid="client-data-export-go"
            onClick={() => (file ? handOver(file) : setWaiting(true))}
          >
            {waiting ? 'Собираю файл…' : 'Скачать Excel'}
          </Button>
          <p className="small muted">
            Только ваши данные — то, что вы видите в приложении. Заметки тренера для себя в файл не попадают.
          </p>
        </>
      )}
    </Page>
  );
}

/**
 * Also serves the draft in the period form, so its counts follow the same rules as the file.
 * `exportedAt` has minutes but no zone, as in `2024-05-07T09:05`; the cover cuts the time out by
 * position.
 */
function exportDataOf(bundle: LinkedBundle, period: ExportPeriod): ExportData {
  const now = new Date();
  return buildExportData(
    { ...bundle, clientId: bundle.client.id, healthNotes: bundle.client.healthNotes },
    {
      ...period,
      clientName: bundle.selfName ?? '',
      coachName: bundle.coachName ?? '',
      exportedAt: `${todayLocalDate()}T${pad2(now.getHours())}:${pad2(now.getMinutes())}`,
    },
  );
}
