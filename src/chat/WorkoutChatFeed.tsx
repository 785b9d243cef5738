/*
 * Draws a chat thread from items that the caller has already put in order and classed as days,
 * unread marks, plan changes or messages. A message with an exercise takes one of two shapes: a
 * card with a picture and a button, or a plain message with the exercise quoted above its text.
 * Both shapes report a tap through onShowTechnique, and the caller decides what to open. Nothing
 * is sorted, filtered or remembered here.
 */
import { ExerciseThumbnail } from '@/exercises/media/ExercisePicture';
import { formatExercisePlanShort } from '@/model/chat/chatExercise';
import { formatMessageTime } from '@/model/chat/chatTexts';
import type { ChatThreadItem } from '@/model/chat/chatThread';
import type { Exercise } from '@/model/records/exercise';
import type { WorkoutMessage } from '@/model/records/message';
import { Button } from '@/ui/controls/Button';
import { Icon } from '@/ui/icons/Icon';
import { ProfileRowIcon } from '@/ui/layout/ProfileRowIcon';
import './WorkoutChatFeed.css';

interface WorkoutChatFeedProps {
  /**
   * Drawn in the order given. Each key must be unique within the list, as React tells the rows
   * apart by it.
   */
  readonly items: readonly ChatThreadItem[];
  readonly exercises: readonly Exercise[];
  readonly onShowTechnique: (message: WorkoutMessage) => void;
  readonly emptyText: string;
}

/**
 * The exercises and the callback travel down as one rest object, so a new prop that each row needs
 * is added to Shared and taken up in Message.
 */
export function WorkoutChatFeed({ items, emptyText, ...shared }: WorkoutChatFeedProps) {
  if (items.length === 0) {
    return (
      <div className="wc-empty muted" data-testid="wc-feed-empty">
        <ProfileRowIcon name="message" tone="primary" size={28} />
        {emptyText}
      </div>
    );
  }
  return (
    <div className="wc-feed" role="log" aria-label="Сообщения" data-testid="wc-feed">
      {items.map((item) => (
        <FeedItem key={item.key} item={item} {...shared} />
      ))}
    </div>
  );
}

type Shared = Pick<WorkoutChatFeedProps, 'exercises' | 'onShowTechnique'>;

function FeedItem({ item, ...shared }: Shared & { readonly item: ChatThreadItem }) {
  // Each kind returns its own element and there is no default, so a new kind of item needs a case
  // here or its row has nothing to draw.
  switch (item.kind) {
    case 'day':
      return <p className="wc-feed__day">{item.label}</p>;
    case 'unread':
      return (
        <p className="wc-feed__unread" data-testid="wc-unread">
          новое
        </p>
      );
    case 'plan-change':
      return (
        <p className="wc-feed__note" data-testid="wc-plan-change">
          {item.text}
        </p>
      );
    case 'message':
      return <Message message={item.message} mine={item.mine} {...shared} />;
  }
}

/**
 * The quote passes on a copy of the message with an empty body: there the text is a question, and
 * ChatTechniqueCard would otherwise show it as the coach's explanation. The card passes the
 * message whole, since its body is that explanation. For a message that is not one's own,
 * data-mine is undefined rather than false, because React would write out "false" and a style that
 * only looks for the attribute would match.
 */
function Message({
  message,
  mine,
  exercises,
  onShowTechnique,
}: Shared & { readonly message: WorkoutMessage; readonly mine: boolean }) {
  const { exercise, body, author } = message;
  // Needs both the kind and the exercise. A message of the kind 'exercise' that has lost its
  // exercise is drawn as plain text, with no button that would open nothing.
  const isCard = message.kind === 'exercise' && exercise !== undefined;
  const plan = exercise && formatExercisePlanShort(exercise);
  return (
    <div
      className="wc-message"
      data-mine={mine || undefined}
      data-author={author}
      data-testid={isCard ? 'wc-exercise-card' : 'wc-message'}
    >
      {isCard && (
        <ChatExerciseLine exerciseId={message.exerciseId} exercises={exercises} name={exercise.name} note={plan} />
      )}
      {!isCard && exercise && (
        <button
          type="button"
          className="wc-message__quote"
          data-testid="wc-quote"
          onClick={() => onShowTechnique({ ...message, body: '' })}
        >
          <Icon name="exercises" size={18} />
          <span>
            <b>{exercise.name}</b>
            {plan && ` · ${plan}`}
          </span>
        </button>
      )}
      <p className="wc-message__body">
        {body}
        <time dateTime={message.createdAt}>{formatMessageTime(message.createdAt)}</time>
      </p>
      {isCard && (
        <Button variant="secondary" size="sm" data-testid="wc-show-technique" onClick={() => onShowTechnique(message)}>
          <Icon name="play" size={14} />
          Показать технику
        </Button>
      )}
    </div>
  );
}

interface ChatExerciseLineProps {
  readonly exerciseId: string | undefined;
  readonly exercises: readonly Exercise[];
  readonly name: string;
  readonly note: string | undefined;
}

/**
 * Also heads the coach's unsent card, so the draft and the sent message look alike. An empty or
 * missing note leaves the name alone.
 */
export function ChatExerciseLine({ exerciseId, exercises, name, note }: ChatExerciseLineProps) {
  return (
    <div className="wc-exercise">
      <ExerciseThumbnail exerciseId={exerciseId} exercises={exercises} size={44} />
      <div className="grow">
        <b>{name}</b>
        {note && <p className="small muted">{note}</p>}
      </div>
    </div>
  );
}
