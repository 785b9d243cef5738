/*
 * Shows a client's body analyses and tape measurements in his card, each as a section paired with
 * a lazily loaded full screen. Mounting asks the store for fresh data once for both halves, which
 * then read their share through useClientBodyData. Each half hands its records both to its section
 * and to its screen, so the two can't disagree. Archived clients get the same data without the
 * handlers that change it. Records the coach has not seen are marked as seen from effects, at a
 * different moment in each half.
 */
import { useEffect } from 'react';
import { BodyCompositionSection } from '@/body/composition/coach/BodyCompositionSection';
import { useAnalysisFiles } from '@/body/composition/useAnalysisFiles';
import { MeasurementSection } from '@/body/measurements/MeasurementSection';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { unseenClientBodyRecords } from '@/model/body/bodyRecords';
import { firstNameOf } from '@/model/profile/personName';
import type { BodyMetricKey } from '@/model/records/body';
import type { Client } from '@/model/records/client';
import { useBodyCompositionPdfStorage } from '@/persistence/files/analysisStorage';
import { useAppActions } from '@/state/store/storeHooks';
import { lazySheet } from '@/ui/dialogs/lazySheet';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { useAnalysisActions, useMeasurementActions } from './useBodyRecordActions';
import { useClientBodyData } from './useClientBodyData';
import './ClientBodySections.css';

const BodyCompositionScreen = lazySheet(
  async () => (await import('@/body/composition/coach/BodyCompositionScreen')).BodyCompositionScreen,
);
const MeasurementScreen = lazySheet(
  async () => (await import('@/body/measurements/MeasurementScreen')).MeasurementScreen,
);

/** A client's analyses and tape measurements in his card, with the screens that they open. An archived card only shows them. */
export function ClientBodySections({ client }: { readonly client: Client }) {
  const actions = useAppActions();
  // The client adds records and sets goals too. A failed refresh leaves what is known.
  useEffect(() => {
    // allSettled never rejects, so one failed request neither hides the results of the others nor
    // surfaces as an unhandled rejection.
    void Promise.allSettled([
      actions.refreshBodyCompositionAnalyses(),
      actions.refreshBodyCompositionGoals(),
      actions.refreshExerciseGoals(),
      actions.refreshBodyMeasurements(),
    ]);
  }, [actions]);
  return (
    <div className="client-body">
      <Analyses client={client} />
      <Measurements client={client} />
    </div>
  );
}

function Analyses({ client }: { readonly client: Client }) {
  const { analyses, goals } = useClientBodyData(client.id);
  const { markBodyCompositionSeen } = useAppActions();
  const storage = useBodyCompositionPdfStorage(useAuthSessionRef().current.userId);
  const files = useAnalysisFiles(storage);
  const changes = useAnalysisActions(client.id, storage);
  // The record tells the screen how to start: with the add form (initialSheet) or, when a metric
  // was tapped, at that metric. It is spread into the screen's props, and the sheet's key goes
  // along with it.
  const screen = useRecordSheet<{
    readonly initialSheet?: boolean;
    readonly initialMetric?: BodyMetricKey | undefined;
  }>();
  // Spreading false adds no props. For an archived card the screen therefore gets no save or
  // remove handlers, and the section gets no onAdd.
  const editable = client.status !== 'archived';
  const data = { analyses, goals, gender: client.gender };

  const unseen = unseenClientBodyRecords(analyses, client.id).length;
  // Analyses count as seen as soon as this section is drawn; the screen need not be opened. The
  // effect depends on the count, so a failed mark is not repeated while the count stands still: 2
  // unseen stays at 2, and a third record makes it 3 and tries again.
  useEffect(() => {
    if (unseen > 0) markBodyCompositionSeen(client.id).catch(logMarkFailure('body composition'));
  }, [unseen, client.id, markBodyCompositionSeen]);

  return (
    <>
      <BodyCompositionSection
        {...data}
        onOpen={(initialMetric) => screen.show({ initialMetric })}
        onAdd={editable ? () => screen.show({ initialSheet: true }) : undefined}
      />
      <BodyCompositionScreen
        key={screen.key}
        open={screen.open}
        {...screen.record}
        {...data}
        {...files}
        {...(editable && changes)}
        onClose={screen.close}
      />
    </>
  );
}

function Measurements({ client }: { readonly client: Client }) {
  const { measurements } = useClientBodyData(client.id);
  const { markBodyMeasurementsSeen } = useAppActions();
  const changes = useMeasurementActions(client.id);
  const screen = useRecordSheet<'overview' | 'entry'>();
  const editable = client.status !== 'archived';

  // Unlike analyses, measurements are marked only while the screen is open. A closed screen gives
  // 0, so the effect does nothing, and opening it lifts the count and triggers the mark.
  const unseen = screen.open ? unseenClientBodyRecords(measurements, client.id).length : 0;
  useEffect(() => {
    if (unseen > 0) markBodyMeasurementsSeen(client.id).catch(logMarkFailure('body measurements'));
  }, [unseen, client.id, markBodyMeasurementsSeen]);

  return (
    <>
      <MeasurementSection
        role="coach"
        measurements={measurements}
        onOpen={() => screen.show('overview')}
        onAdd={editable ? () => screen.show('entry') : undefined}
      />
      <MeasurementScreen
        key={screen.key}
        open={screen.open}
        role="coach"
        clientName={client.name}
        gender={client.gender}
        photoNote={`Фото видят только вы и ${firstNameOf(client.name)}. Перед загрузкой снимок сжимается.`}
        measurements={measurements}
        initialSheet={screen.record === 'entry'}
        {...(editable && changes)}
        onClose={screen.close}
      />
    </>
  );
}

/**
 * Builds the rejection handler for a mark that failed. It only logs, because the coach has asked
 * for nothing here that could be reported as failed.
 */
function logMarkFailure(area: string) {
  return (error: unknown) => console.warn(`${area}: отметка «видел» не записана`, error);
}
