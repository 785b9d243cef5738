/*
 * Shows a client the training of one ward, whose history is loaded separately from the client's
 * own data. The history is joined with the viewer's bundle and the ward into one bundle, and that
 * bundle feeds whichever of three things is on screen: the progress tab, a single session, or the
 * page with totals and two lists. Which lists are unfolded and which row was opened last are kept
 * above all three, so they outlast a visit to a session.
 */
import { useCallback, useMemo, useState } from 'react';
import { ClientProgressTab } from '@/client-app/progress/ClientProgressTab';
import type { ClientScreenProps } from '@/client-app/shell/places';
import { SubPage } from '@/client-app/shell/SubPage';
import { useSubScreens } from '@/client-app/shell/useSubScreens';
import { ClientSessionFact } from '@/client-app/workouts/ClientSessionFact';
import { AttendanceTotals } from '@/client-app/workouts/lists/AttendanceTotals';
import { WorkoutList } from '@/client-app/workouts/lists/WorkoutList';
import { ClientSessionRow } from '@/client-app/workouts/lists/workoutRows';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { useToday } from '@/core/dates/useClock';
import { useLoaded } from '@/core/loading/useLoaded';
import type { LinkedBundle, Ward } from '@/model/client-app/clientBundle';
import { clientSessionRows } from '@/model/client-app/sessionRows';
import { wardViewBundle } from '@/model/client-app/wardBundle';
import { clientAttendanceSummary, hasSessionFact } from '@/model/client-app/workoutLists';
import { byId } from '@/model/slices/sliceIndex';
import { loadWardHistory } from '@/persistence/client/myWards';
import { Card } from '@/ui/controls/Card';
import { LinkRow } from '@/ui/layout/LinkRow';
import { SectionTitle } from '@/ui/layout/Page';
import { SkeletonBlock } from '@/ui/layout/SkeletonBlock';
import { LoadFailure } from '@/ui/notices/LoadFailure';

/**
 * The name does several jobs: it picks the rows out of clientSessionRows, marks the list as
 * unfolded and ends its test id. The literal types from "as const" are what let it index the rows.
 * The order here is the order on the page.
 */
const LISTS = [
  { name: 'upcoming', title: 'Ближайшие', emptyText: 'Следующая тренировка ещё не назначена.' },
  { name: 'past', title: 'Прошедшие', emptyText: 'Тренировок пока не было.' },
] as const;

export function WardScreen({ data, place: { ward }, navigation }: ClientScreenProps) {
  // The key remounts the view for another ward, so an open session or an unfolded list of one ward
  // does not carry over to the next. Without a ward nothing is drawn.
  return ward ? <WardView key={ward.id} viewer={data} ward={ward} onBack={() => navigation.go('profile')} /> : null;
}

interface WardViewProps {
  readonly viewer: LinkedBundle;
  readonly ward: Ward;
  readonly onBack: () => void;
}

/** The training of a family member whom the client pays for. Nothing can be changed here. */
function WardView({ viewer, ward, onBack }: WardViewProps) {
  const auth = useAuthSessionRef();
  const today = useToday();
  // The loader keeps its identity until the ref or the ward's id changes, so a plain render does
  // not hand useLoaded a new function. The session is read from the ref when the loader runs, not
  // when it is created.
  const {
    value: history,
    failed,
    reload,
  } = useLoaded(useCallback(() => loadWardHistory(auth.current, ward.id), [auth, ward.id]));
  // Falsy until the history has arrived, so the branches below test it before they read any
  // records.
  const data = useMemo(() => history && wardViewBundle(viewer, ward, history), [viewer, ward, history]);
  const { view, reset, back } = useSubScreens<'progress' | { readonly sessionId: string }>();
  const [unfolded, setUnfolded] = useState<readonly string[]>([]);
  const [openedId, setOpenedId] = useState<string>();

  if (data && view === 'progress') return <ClientProgressTab data={data} back={{ label: ward.name, onBack: back }} />;
  // An id that is not among the sessions gives undefined, and the page with the lists is shown
  // instead.
  const session = data && typeof view === 'object' && byId(data.sessions).get(view.sessionId);
  // Neither updateData nor onOpenExercise is passed, so this session has no chat and its exercise
  // names are not buttons.
  if (session) return <ClientSessionFact data={data} session={session} backTo={ward.name} onBack={back} />;

  function openSession(sessionId: string) {
    // Remembered before leaving, so that the list gets the id of the opened row when it is drawn
    // again after going back.
    setOpenedId(sessionId);
    reset({ sessionId });
  }

  function renderHistory(records: LinkedBundle) {
    // Rows of both lists come from one call, but only a past row with a recorded fact can be
    // opened. Once a list's name is in unfolded, its onUnfold is no longer passed.
    const rows = clientSessionRows(records, ward.id, today);
    return (
      <>
        <Card variant="flat-list">
          <LinkRow
            icon="trend"
            tone="primary"
            title="Прогресс: веса и рекорды"
            testId="ward-progress"
            onClick={() => reset('progress')}
          />
        </Card>
        <AttendanceTotals summary={clientAttendanceSummary(records.sessions, ward.id, today)} testIdPrefix="ward" />
        {LISTS.map(({ name, title, emptyText }) => (
          <section key={name} className="stack">
            <SectionTitle>{title}</SectionTitle>
            {rows[name].length === 0 ? (
              <Card className="muted">{emptyText}</Card>
            ) : (
              <WorkoutList
                items={rows[name].map((row) => ({ ...row, id: row.sessionId }))}
                openedId={openedId}
                testId={`ward-${name}`}
                onUnfold={unfolded.includes(name) ? undefined : () => setUnfolded([...unfolded, name])}
              >
                {(row) => (
                  <ClientSessionRow
                    row={row}
                    testId="ward-workout-row"
                    onOpen={name === 'past' && hasSessionFact(row) ? () => openSession(row.id) : undefined}
                  />
                )}
              </WorkoutList>
            )}
          </section>
        ))}
      </>
    );
  }

  // While neither data nor a failure is there, the skeleton stands in. A failure without data
  // shows only the notice with its retry, and a failure next to data leaves the history under the
  // notice.
  return (
    <SubPage
      narrow
      title={<span data-testid="ward-name">{ward.name}</span>}
      subtitle="Тренировки и прогресс — только просмотр."
      testId="client-ward"
      backTestId="ward-back"
      onBack={onBack}
    >
      {failed && (
        <LoadFailure testId="ward-failed" onRetry={reload}>
          Не удалось загрузить тренировки. Проверьте связь и попробуйте ещё раз.
        </LoadFailure>
      )}
      {data ? renderHistory(data) : !failed && <SkeletonBlock height={120} radius="var(--radius-lg)" />}
    </SubPage>
  );
}
