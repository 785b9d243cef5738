import { useMemo, useState } from 'react';
import type { BundleProps } from '@/client-app/shell/places';
import { SubPage } from '@/client-app/shell/SubPage';
import { ClientSessionFact } from '@/client-app/workouts/ClientSessionFact';
import { ClientWorkoutChat } from '@/client-app/workouts/chat/ClientWorkoutChat';
import { WorkoutChatEntryCard } from '@/client-app/workouts/chat/WorkoutChatEntryCard';
import { relativeDayLabel } from '@/core/dates/dateTexts';
import { useMinute, useToday } from '@/core/dates/useClock';
import { chatExerciseFromPlan } from '@/model/chat/chatExercise';
import type { ChatQuote } from '@/model/chat/chatMessages';
import { workoutChatMode } from '@/model/chat/chatWindow';
import { planKindNotice, planWeightSourceNote } from '@/model/client-app/planTexts';
import { type ClientPlanExercise, clientSessionPlan } from '@/model/client-app/sessionPlan';
import { shownPlan } from '@/model/client-app/shownPlan';
import { sessionViewKind } from '@/model/client-app/workoutLists';
import type { Session } from '@/model/records/session';
import { NONE } from '@/model/slices/sliceIndex';
import { canMarkSessionOn } from '@/model/workouts/marks/setTiles';
import { setsOfSession } from '@/model/workouts/session/sessionSets';
import { Card } from '@/ui/controls/Card';
import { EmptyState } from '@/ui/layout/EmptyState';
import { ClientCoachConduct } from './ClientCoachConduct';
import { PlanExerciseList } from './PlanExerciseList';
import { usePlanActions } from './usePlanActions';
import { useSessionMarks } from './useSessionMarks';

interface ClientSessionPlanScreenProps extends BundleProps {
  /** For another session, give the screen another key. */
  readonly session: Session;
  readonly backLabel: string;
  readonly initialChat?: boolean | undefined;
  readonly onBack: () => void;
  /** Opens an exercise's progress from the report. */
  readonly onOpenExercise?: (exerciseId: string) => void;
}

/**
 * What the coach has planned for a session. From its day on the client marks his sets here, beside the coach's, until
 * the coach finishes the workout: then it is its report.
 */
export function ClientSessionPlanScreen(props: ClientSessionPlanScreenProps) {
  const { data, updateData, session, onBack } = props;
  const today = useToday();
  const chatOpen = workoutChatMode(session, useMinute()) === 'open';
  const [chat, setChat] = useState<{ readonly quote?: ChatQuote } | null>(props.initialChat ? {} : null);

  const plan = useMemo(() => clientSessionPlan(session, data), [session, data]);
  const planned = plan.kind === 'plan' ? plan.exercises : NONE;
  const shown = useMemo(() => shownPlan(planned, session.id, data), [planned, session.id, data]);
  const actions = usePlanActions(props, session.id, shown);
  useSessionMarks(props, session.id, session.date === today);

  const canMark = canMarkSessionOn(session.date, today);
  const heading = {
    title: ('dayName' in plan && plan.dayName) || 'Тренировка',
    subtitle: `${relativeDayLabel(session.date, today)}, ${session.time}`,
  };
  const ask = (row: ClientPlanExercise) =>
    setChat({ quote: { exerciseId: row.exerciseId, exercise: chatExerciseFromPlan(row) } });
  const common = { data, plan: shown, actions, onAsk: chatOpen ? ask : undefined };

  // What was done stays on the screen when the coach has cleared the plan.
  const hasRows = plan.kind === 'plan' || shown.rows.length > 0;

  function renderPlan() {
    if (plan.kind !== 'plan' && !hasRows) {
      const { title, text } = planKindNotice(plan);
      return (
        <Card padding="none" data-testid={`client-plan-${plan.kind}`}>
          <EmptyState icon="dumbbell" title={title} description={text} />
        </Card>
      );
    }
    const weightNote = planWeightSourceNote(planned);
    return (
      <>
        <PlanExerciseList {...common} status={session.status} canMark={canMark} />
        {weightNote && (
          <p className="small muted" data-testid="client-plan-weight-note">
            {weightNote}
          </p>
        )}
        <p className="small muted">
          {['programName' in plan && plan.programName, 'План составляет тренер. Здесь его только видно.']
            .filter(Boolean)
            .join(' · ')}
        </p>
      </>
    );
  }

  // A mark on its way may fail, and is then still his to repeat. Nor may the report take away what he writes in the chat.
  const isAtWork = chat !== null || actions.isWriting || actions.error !== null;
  const hasFact = setsOfSession(data.workoutSets, session.id).length > 0;
  // Whoever trains alone goes on by his plan, also by one that follows no program day.
  const view = sessionViewKind({ status: session.status, dayName: heading.title, hasFact });
  if (view === 'fact' && !isAtWork) {
    return <ClientSessionFact {...props} backTo={props.backLabel} />;
  }

  const conducts = hasRows && canMark && (data.clientEditSetsEnabled || data.clientEditExercisesEnabled);
  return (
    <>
      {conducts ? (
        <ClientCoachConduct {...common} {...heading} session={session} onBack={onBack} onChat={() => setChat({})} />
      ) : (
        <SubPage {...heading} narrow backTo={props.backLabel} testId="client-plan" onBack={onBack}>
          <WorkoutChatEntryCard data={data} session={session} onOpen={() => setChat({})} />
          {renderPlan()}
        </SubPage>
      )}
      {chat && (
        <ClientWorkoutChat
          data={data}
          updateData={updateData}
          session={session}
          planExercises={planned}
          initialQuote={chat.quote}
          onBack={() => setChat(null)}
        />
      )}
    </>
  );
}
