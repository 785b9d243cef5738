/*
 * Builds the written record of one session out of the scoped workout state and lays it out as
 * figures, comment, reminders and exercises. buildSessionReport does the calculating; the
 * component mainly decides which parts of its answer to show. The one piece of local state is the
 * id of the session to compare with: CompareChoice sets it, the next render builds the report
 * again with it, and the deltas drawn by Change come from that result. While mounted, the
 * component also polls through useSessionSync.
 */
import { useState } from 'react';
import { useToday } from '@/core/dates/useClock';
import { formatNumberRu } from '@/core/text/numbers';
import { pickPluralRu } from '@/core/text/plural';
import { dumbbellExerciseIds } from '@/model/exercises/dumbbellExercises';
import { formatSessionWhen } from '@/model/schedule/sessionWhen';
import { isHeldStatus } from '@/model/sessions/sessionStatus';
import { NONE } from '@/model/slices/sliceIndex';
import { buildSessionReport } from '@/model/workouts/session/sessionReport';
import { useCoachWorkoutContext, useWorkoutScopedState } from '@/state/CoachWorkoutScope';
import { Badge } from '@/ui/controls/Badge';
import { phrase } from '@/ui/controls/Phrase';
import { PlanNameEditor } from '@/workouts/screen/PlanNameEditor';
import { useSessionSync } from '@/workouts/screen/useSessionSync';
import { CompareChoice } from './CompareChoice';
import { ReportExercises } from './ReportExercises';
import { Figure, Figures, ReminderStatusList, ReportSection } from './reportParts';
import './SessionAnalysisReport.css';

interface SessionAnalysisReportProps {
  readonly sessionId: string;
  readonly exercisesOnly?: boolean | undefined;
}

/** The written record of one workout, compared with an earlier one. */
export function SessionAnalysisReport({ sessionId, exercisesOnly }: SessionAnalysisReportProps) {
  const state = useWorkoutScopedState();
  const scope = useCoachWorkoutContext();
  const today = useToday();
  useSessionSync(sessionId);
  // Null means that nothing has been chosen here. CompareChoice is not shown this id but
  // report.compareSession, the session that the report really used.
  const [compareSessionId, setCompareSessionId] = useState<string | null>(null);
  const paired = dumbbellExerciseIds(state.exercises);
  const report = buildSessionReport(state, sessionId, { compareSessionId, paired });
  // The hooks all stand above this return, because React needs them in the same order on every
  // render. So the polling also goes on while the session is not found.
  if (!report) return <p className="muted">Тренировка не найдена.</p>;

  const { session, exercises, totalSets, durationMinutes, sessionReminders, volumeDelta } = report;
  const order = state.sessionExerciseOrders[sessionId] ?? NONE;
  const isOver = isHeldStatus(session.status);
  if (exercisesOnly) {
    return <ReportExercises exercises={exercises} order={order} isOver={isOver} testId="analysis-exercises" />;
  }

  // A null tonnage hides its figure, while 0 is still shown, hence the test against null below.
  // The duration goes through Boolean instead, since React would print a bare 0 left of &&.
  const tonnage = report.volumeMetrics.totalLoadVolume;
  // Empty parts are filtered out before joining, so a session without a program and day name gives
  // two facts with one dot between them and no stray separators.
  const facts = [
    scope?.name ?? report.clientName,
    formatSessionWhen(session, today),
    report.programName,
    report.dayName,
  ];
  return (
    <div className="stack report" data-testid="session-report">
      {!session.programId && <PlanNameEditor session={session} />}
      <p className="report__facts">{phrase(facts.filter(Boolean).join(' · '))}</p>
      {totalSets > 0 && (
        <Figures>
          {tonnage !== null && (
            <Figure value={formatNumberRu(tonnage, 2)} unit="кг" label="Тоннаж">
              <Change delta={volumeDelta.loadVolumeDelta} unit=" кг" />
            </Figure>
          )}
          <Figure value={totalSets} label={pickPluralRu(totalSets, 'подход', 'подхода', 'подходов')}>
            <Change delta={volumeDelta.totalSetsDelta} unit="" />
          </Figure>
          {Boolean(durationMinutes) && <Figure value={`~${durationMinutes}`} unit="мин" label="длительность" />}
        </Figures>
      )}
      <CompareChoice session={session} compared={report.compareSession} onChoose={setCompareSessionId} />
      {session.comment && (
        <ReportSection title="Комментарий">
          <p className="report__comment">{session.comment}</p>
        </ReportSection>
      )}
      {sessionReminders.length > 0 && (
        <ReportSection title="Напоминания тренировки">
          <ReminderStatusList reminders={sessionReminders} />
        </ReportSection>
      )}
      <ReportExercises exercises={exercises} order={order} isOver={isOver} />
      {exercises.length + sessionReminders.length === 0 && !session.comment && (
        <p className="muted">Данные о тренировке не записаны.</p>
      )}
    </div>
  );
}

/**
 * Draws nothing for a null delta, which is different from 0: an unchanged value still gets a
 * badge.
 */
function Change({ delta, unit }: { readonly delta: number | null; readonly unit: string }) {
  if (delta === null) return null;
  // The last case has one element, so variant stays undefined. A delta of -12.5 gives '↓' and
  // 'danger', and Math.abs then passes 12.5 to the formatter, as the arrow already tells the sign.
  const [arrow, variant] = delta > 0 ? (['↑', 'success'] as const) : delta < 0 ? (['↓', 'danger'] as const) : ['='];
  return (
    <Badge size="sm" variant={variant} className="report__change">
      {arrow} {formatNumberRu(Math.abs(delta), 2)}
      {unit}
    </Badge>
  );
}
