/*
 * Turns a chat message into a bottom sheet that explains its exercise. The message's own snapshot
 * gives the title and the fallback plan line, while the caller passes in the plan as it stands
 * now, so the two can be set side by side. The sheet has no state for being open: it follows from
 * the message prop, and onClose must lead the caller to clear that prop. The last message and plan
 * values go through useKeptWhileClosing, so there is still something to draw while the sheet goes
 * away.
 */
import { formatNumberRu } from '@/core/text/numbers';
import { ExerciseTechnique } from '@/exercises/media/ExerciseTechnique';
import { TechniqueBlock } from '@/exercises/media/TechniqueBlocks';
import { formatExercisePlanShort } from '@/model/chat/chatExercise';
import { formatChatDay, formatMessageTime } from '@/model/chat/chatTexts';
import type { Exercise } from '@/model/records/exercise';
import type { MessageAuthor, WorkoutMessage } from '@/model/records/message';
import { UNNAMED_EXERCISE } from '@/model/workouts/workoutRecords';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';
import { useKeptWhileClosing } from '@/ui/dialogs/useDialog';

interface ChatTechniqueCardProps {
  /** Null closes the sheet. */
  readonly message: WorkoutMessage | null;
  readonly exercises: readonly Exercise[];
  /** The exercise as the session's plan has it now; the message has it as it was. */
  readonly planLine?: string | null | undefined;
  /**
   * Compared with the weight in the message: 50 there and 60 here brings up the line about a
   * changed weight, while equal weights or a null on either side leave it out.
   */
  readonly planWeight?: number | null | undefined;
  readonly now: Date;
  readonly viewer?: MessageAuthor | undefined;
  readonly onClose: () => void;
  readonly onAsk?: (() => void) | undefined;
}

/** Explains the exercise that a message carries. */
export function ChatTechniqueCard(props: ChatTechniqueCardProps) {
  const { exercises, now, viewer = 'client', onClose, onAsk } = props;
  // False for a null message and also for one that carries no exercise, since both give undefined
  // here.
  const open = props.message?.exercise !== undefined;
  const message = useKeptWhileClosing(open, props.message);
  const planLine = useKeptWhileClosing(open, props.planLine);
  // Undefined becomes null, so the single null check further down covers both.
  const planWeight = useKeptWhileClosing(open, props.planWeight) ?? null;
  // Stands after the hooks, because React needs them called in the same order on each render.
  if (!message?.exercise) return null;

  // The exerciseId is also the key of ExerciseTechnique, so going over to another exercise mounts
  // it afresh. An empty body leaves out the block with the coach's explanation.
  const { exercise: snapshot, exerciseId = '', body, createdAt } = message;
  const name = snapshot.name || UNNAMED_EXERCISE;
  const forCoach = viewer === 'coach';
  // In lower case because it follows the dot inside a label rather than opening it.
  const written = `${formatChatDay(createdAt, now).toLowerCase()}, ${formatMessageTime(createdAt)}`;
  return (
    <BottomSheet open={open} title={name} onClose={onClose}>
      <ExerciseTechnique
        key={exerciseId}
        exerciseId={exerciseId}
        exercises={exercises}
        title={name}
        viewer={viewer}
        note={body}
        testId="wc-technique"
        onAsk={onAsk}
      >
        <TechniqueBlock label={forCoach ? 'В этой тренировке' : 'В вашей тренировке'} testId="wc-technique-plan">
          <strong>{planLine || formatExercisePlanShort(snapshot) || 'Параметры — у тренера'}</strong>
          {planWeight !== null && snapshot.weight !== null && planWeight !== snapshot.weight && (
            <p className="small muted" data-testid="wc-technique-weight-change">
              В карточке был вес {formatNumberRu(snapshot.weight, 3)} кг — сейчас в плане другой
            </p>
          )}
        </TechniqueBlock>
        {body && (
          <TechniqueBlock label={`${forCoach ? 'Ваше пояснение' : 'Тренер о технике'} · ${written}`}>
            <p>{body}</p>
          </TechniqueBlock>
        )}
      </ExerciseTechnique>
    </BottomSheet>
  );
}
