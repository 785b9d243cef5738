/*
 * Joins the parts of a session's chat for the client: the heading, the feed, the composer and the
 * card that explains an exercise's technique. Messages come from the bundle, sending and
 * refreshing from useSessionChat, and the unsent text and quote from useUnsent. A tap in the feed
 * opens the technique card, and asking from that card puts the exercise into the composer as a
 * quote. One moment, taken on opening, decides whether writing is possible.
 */
import { useState } from 'react';
import { ChatDialog } from '@/chat/ChatDialog';
import { ChatTechniqueCard } from '@/chat/ChatTechniqueCard';
import { useUnsent } from '@/chat/useUnsent';
import { CHAT_SEND_FAILED_TEXT, WorkoutChatComposer } from '@/chat/WorkoutChatComposer';
import { WorkoutChatFeed } from '@/chat/WorkoutChatFeed';
import type { BundleProps } from '@/client-app/shell/places';
import { relativeDayLabel } from '@/core/dates/dateTexts';
import { toLocalDateString } from '@/core/dates/localDate';
import { chatExerciseFromPlan } from '@/model/chat/chatExercise';
import { type ChatQuote, sessionChatMessages, unreadCoachMessages } from '@/model/chat/chatMessages';
import { buildChatThread } from '@/model/chat/chatThread';
import { chatLifeLabel, workoutChatMode } from '@/model/chat/chatWindow';
import { plannedSetsText } from '@/model/client-app/planTexts';
import type { ClientPlanExercise } from '@/model/client-app/sessionPlan';
import type { WorkoutMessage } from '@/model/records/message';
import type { Session } from '@/model/records/session';
import { sessionTimeText } from '@/model/schedule/sessionWhen';
import { programDayOfSession } from '@/model/workouts/session/sessionReport';
import { ClauseDot } from '@/ui/controls/Phrase';
import { LoadFailure } from '@/ui/notices/LoadFailure';
import { useSessionChat } from './useSessionChat';

interface ClientWorkoutChatProps extends BundleProps {
  readonly session: Session;
  /** As the coach planned them, without the client's edits. */
  readonly planExercises: readonly ClientPlanExercise[];
  /**
   * Handed to useUnsent when the chat is opened about a particular exercise.
   */
  readonly initialQuote?: ChatQuote | undefined;
  readonly onBack: () => void;
}

/** The client's side of a session's chat. It lies over the screen that opened it. */
export function ClientWorkoutChat(props: ClientWorkoutChatProps) {
  const { data, session, planExercises } = props;
  // Fixed for the visit: neither the composer nor the mark «новое» may go while he is reading.
  const [now] = useState(() => new Date());
  // The initialiser runs once, on opening. Messages that arrive or are read later do not move the
  // mark, and with nothing unread it stays undefined for the whole visit.
  const [firstUnreadId] = useState(() => unreadCoachMessages(data.workoutMessages, session)[0]?.id);
  // The message whose exercise the technique card explains, or null while the card is closed.
  const [explained, setExplained] = useState<WorkoutMessage | null>(null);
  const { refresh, send } = useSessionChat(props, session);

  // Uses the fixed moment, so a chat that was open on entry keeps its composer until it is closed
  // and opened again.
  const open = workoutChatMode(session, now) === 'open';
  const messages = sessionChatMessages(data.workoutMessages, session);
  const unsent = useUnsent(session, messages, 'client', props.initialQuote);
  // Undefined when the exercise is not in the plan, as with the empty plan of a held session. The
  // card then gets no planned sets or weight.
  const explainedRow = planExercises.find(({ exerciseId }) => exerciseId === explained?.exerciseId);
  const { program, day } = programDayOfSession(data.programs, session);
  // Missing parts are dropped before joining, so no stray dot is left. With a coach and a program
  // but no day, two names remain with one dot between them.
  const names = [data.coachName, program?.name, day?.name].filter(Boolean).join(' · ');

  function quoteExplained() {
    // The plan's row comes first, and the exercise stored with the message stands in when the plan
    // has none.
    const exercise = explainedRow ? chatExerciseFromPlan(explainedRow) : explained?.exercise;
    // Both the id and the exercise are needed for a quote. Only the quote is passed to write,
    // separately from the text being typed.
    if (explained?.exerciseId && exercise) unsent.write({ quote: { exerciseId: explained.exerciseId, exercise } });
    // The card closes even if no quote could be made.
    setExplained(null);
  }

  // Whether the chat is open settles three things together: the text of an empty feed, the
  // composer or the closed notice at the foot, and whether the card offers to ask. A failed
  // refresh adds a notice but does not take away the messages already there.
  return (
    <ChatDialog
      title="Чат с тренером"
      testId="client-chat"
      backLabel="Назад: План тренировки"
      onClose={props.onBack}
      messageCount={messages.length}
      about={
        <div className="grow">
          <h3>
            {relativeDayLabel(session.date, toLocalDateString(now))}, {sessionTimeText(session)}
          </h3>
          {names && <p className="small truncate">{names}</p>}
          <p className="small muted" data-testid="client-chat-closing">
            Чат этой тренировки
            <ClauseDot />
            {chatLifeLabel(session, now)}
          </p>
        </div>
      }
      failure={
        refresh.failed && (
          <LoadFailure testId="client-chat-sync-error" onRetry={refresh.retry}>
            Не удалось обновить чат — новые ответы тренера появятся, когда вернётся связь.
          </LoadFailure>
        )
      }
      feed={
        <WorkoutChatFeed
          items={buildChatThread(messages, 'client', now, planExercises, firstUnreadId)}
          exercises={data.exercises}
          emptyText={open ? 'Здесь можно спросить тренера про эту тренировку и её упражнения.' : 'Переписки не было.'}
          onShowTechnique={setExplained}
        />
      }
      foot={
        open ? (
          <WorkoutChatComposer
            text={unsent.text}
            onTextChange={(text) => unsent.write({ text })}
            quote={unsent.quote}
            onClearQuote={() => unsent.write({ quote: null })}
            onSend={() => unsent.send(send)}
            placeholder="Сообщение тренеру…"
            error={unsent.failed ? CHAT_SEND_FAILED_TEXT : null}
          />
        ) : (
          <p className="small muted" data-testid="client-chat-closed">
            Чат этой тренировки закрыт — вопросы о следующей тренировке задайте в её чате.
          </p>
        )
      }
    >
      <ChatTechniqueCard
        message={explained}
        exercises={data.exercises}
        planLine={explainedRow && plannedSetsText(explainedRow)}
        planWeight={explainedRow?.weight}
        now={now}
        onClose={() => setExplained(null)}
        onAsk={open ? quoteExplained : undefined}
      />
    </ChatDialog>
  );
}
