/*
 * Shows the coach the chat of one session and keeps it fresh while it is open. The outer component
 * finds the session and mounts the inner one, which gathers messages, plan and client from the
 * store and hands them to the feed, the foot and the technique sheet. Each refresh is followed by
 * marking the messages as read, so the first unread one is noted before any refresh starts. A tap
 * on an exercise in the feed sets the explained message, and that opens the sheet over the chat.
 */
import { useMemo, useState } from 'react';
import { ChatDialog } from '@/chat/ChatDialog';
import { ChatTechniqueCard } from '@/chat/ChatTechniqueCard';
import { useChatRefresh } from '@/chat/useChatRefresh';
import { WorkoutChatFeed } from '@/chat/WorkoutChatFeed';
import { formatExercisePlanShort } from '@/model/chat/chatExercise';
import { sessionChatMessages, unreadClientMessages } from '@/model/chat/chatMessages';
import { chatPlanExercises } from '@/model/chat/chatPlan';
import { formatChatSessionWhen } from '@/model/chat/chatQuestions';
import { buildChatThread } from '@/model/chat/chatThread';
import { chatLifeLabel, workoutChatMode } from '@/model/chat/chatWindow';
import type { WorkoutMessage } from '@/model/records/message';
import type { Session } from '@/model/records/session';
import { sessionProgramDay } from '@/model/sessions/sessionProgramDay';
import { byId } from '@/model/slices/sliceIndex';
import { ClientPhotoAvatar } from '@/people/avatars/ClientPhotoAvatar';
import { useAppActions, useAppSelector, useAppSlices } from '@/state/store/storeHooks';
import { ClauseDot } from '@/ui/controls/Phrase';
import { LoadFailure } from '@/ui/notices/LoadFailure';
import { CoachChatFoot } from './CoachChatFoot';

/**
 * What chatPlanExercises works from; programs also gives the day's name, and exercises the
 * pictures. Kept outside the component, so it is the same array on every render.
 */
const PLAN_SLICES = [
  'sessions',
  'programs',
  'exercises',
  'sessionExerciseOverrides',
  'workoutSets',
  'exerciseExecutions',
] as const;

interface CoachWorkoutChatProps {
  readonly open: boolean;
  readonly sessionId: string | undefined;
  readonly onClose: () => void;
}

/**
 * Draws nothing until the chat is open and its session is in the store, so OpenChat can count on a
 * session. The key holds the client as well because useUnsent opens its store of unsent texts once
 * per mount: if the session passed to another client under the same key, the former client's text
 * would stay in the box.
 */
export function CoachWorkoutChat({ open, sessionId = '', onClose }: CoachWorkoutChatProps) {
  const session = useAppSelector((state) => byId(state.sessions).get(sessionId));
  // What was typed for one client is not for whoever gets his hour meanwhile.
  return open && session ? (
    <OpenChat key={`${session.id} ${session.clientId}`} session={session} onClose={onClose} />
  ) : null;
}

function OpenChat({ session, onClose }: { readonly session: Session; readonly onClose: () => void }) {
  const { refreshWorkoutMessages, markWorkoutMessagesRead } = useAppActions();
  const books = useAppSlices(PLAN_SLICES);
  const client = useAppSelector((state) => byId(state.clients).get(session.clientId));
  const allMessages = useAppSelector((state) => state.workoutMessages);
  // Fixed for the visit: neither the composer nor the mark «новое» may go while the coach is reading.
  const [now] = useState(() => new Date());
  // Read on the first render, before the refresh effect marks messages as read; worked out later,
  // it would lose its place at once. Undefined if nothing was unread, and messages that arrive
  // during the visit do not move it.
  const [firstUnreadId] = useState(() => unreadClientMessages(allMessages, session)[0]?.id);
  // The message whose exercise is explained; null keeps the sheet closed.
  const [explained, setExplained] = useState<WorkoutMessage | null>(null);
  // Marking waits for the refresh, so messages that it has just brought in can be marked too. If
  // the refresh fails, nothing is marked and the rejection reaches useChatRefresh, which reports
  // it as failed. A failure in marking is reported in the same way.
  const refresh = useChatRefresh(() =>
    refreshWorkoutMessages(session.id).then(() => markWorkoutMessagesRead(session.id)),
  );

  // Decides between the foot for writing and the note that the chat is closed, and picks the
  // matching text for an empty feed. With now held still, passing time alone does not change it,
  // but a change to the session can.
  const open = workoutChatMode(session, now) === 'open';
  // Shared by the thread, the foot and the sheet, and worked out again only when the session or
  // the slices change.
  const plan = useMemo(() => chatPlanExercises(session, books), [session, books]);
  const messages = sessionChatMessages(allMessages, session);
  // The first row of the plan with that exercise, if it stands there more than once. Undefined
  // once the exercise has left the plan; the sheet then falls back on the parameters in the
  // message and says nothing about a changed weight.
  const explainedRow = plan.find(({ exerciseId }) => exerciseId === explained?.exerciseId);
  // Opens its line in the header, hence the capital letter. A text without that word passes
  // through unchanged.
  const when = formatChatSessionWhen(session, now).replace('сегодня', 'Сегодня');
  // May be missing, and then the header shows only the time, without the dot and the day's name.
  const day = sessionProgramDay(session, books.programs);

  return (
    <ChatDialog
      title="Чат по тренировке"
      testId="coach-chat"
      onClose={onClose}
      messageCount={messages.length}
      about={
        <>
          {client && <ClientPhotoAvatar client={client} size="md" />}
          <div className="grow">
            <h3 className="truncate">{client?.name ?? 'Клиент'}</h3>
            <p className="small truncate">{day ? `${when} · ${day.name}` : when}</p>
            <p className="small muted">
              Чат этой тренировки
              <ClauseDot />
              {chatLifeLabel(session, now)}
            </p>
          </div>
        </>
      }
      failure={
        refresh.failed && (
          <LoadFailure testId="coach-chat-sync-error" onRetry={refresh.retry}>
            Не удалось обновить чат — новые сообщения клиента появятся, когда вернётся связь.
          </LoadFailure>
        )
      }
      feed={
        <WorkoutChatFeed
          items={buildChatThread(messages, 'coach', now, plan, firstUnreadId)}
          exercises={books.exercises}
          emptyText={
            open
              ? 'Переписки ещё нет. Можно отправить клиенту упражнение с пояснением — кнопка «Упражнение» ниже.'
              : 'Переписки не было.'
          }
          onShowTechnique={setExplained}
        />
      }
      foot={
        open ? (
          <CoachChatFoot session={session} messages={messages} plan={plan} exercises={books.exercises} />
        ) : (
          <p className="small muted" data-testid="wc-coach-closed">
            Чат этой тренировки закрыт — он открыт три дня после начала тренировки.
          </p>
        )
      }
    >
      <ChatTechniqueCard
        message={explained}
        exercises={books.exercises}
        planLine={explainedRow && formatExercisePlanShort(explainedRow)}
        planWeight={explainedRow?.weight}
        now={now}
        viewer="coach"
        onClose={() => setExplained(null)}
      />
    </ChatDialog>
  );
}
