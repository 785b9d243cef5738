/*
 * Switches the foot of the coach's chat between two forms: the text composer, and the draft of an
 * exercise card once one has been picked. Typed text is held by useUnsent and outlasts this
 * component, whereas the card's draft is local state and goes with it. Both forms send through the
 * same store action, but they report failure differently: the composer by the failed flag of
 * useUnsent, the card by the error of useSaving. A text typed before a card was picked is back in
 * the box when the card is gone.
 */
import { useState } from 'react';
import { useUnsent } from '@/chat/useUnsent';
import { CHAT_SEND_FAILED_TEXT, ChatSendError, WorkoutChatComposer } from '@/chat/WorkoutChatComposer';
import { ChatExerciseLine } from '@/chat/WorkoutChatFeed';
import { formatExercisePlanShort } from '@/model/chat/chatExercise';
import { CHAT_MESSAGE_MAX_LENGTH, type ChatSession } from '@/model/chat/chatMessages';
import type { ChatExerciseDraft, ChatPlanRow } from '@/model/chat/chatPlan';
import type { Exercise } from '@/model/records/exercise';
import type { WorkoutMessage } from '@/model/records/message';
import { useAppActions } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { Chip } from '@/ui/controls/Chip';
import { Textarea } from '@/ui/forms/Textarea';
import { useSaving } from '@/ui/forms/useSaving';
import { ChatInsertExerciseSheet } from './ChatInsertExerciseSheet';

/**
 * A tap puts the reply into the box in place of what is there and sends nothing, so it can still
 * be edited. Each text is its own React key, so no two may be the same.
 */
const CHAT_QUICK_REPLIES = ['Всё по плану', 'Обсудим на тренировке', 'Снизим вес'];

interface CoachChatFootProps {
  readonly session: ChatSession;
  readonly messages: readonly WorkoutMessage[];
  readonly plan: readonly ChatPlanRow[];
  readonly exercises: readonly Exercise[];
}

/** Where the coach writes: a message, or the card of an exercise. */
export function CoachChatFoot({ session, messages, plan, exercises }: CoachChatFootProps) {
  const { sendWorkoutMessage } = useAppActions();
  // Shared by both ways of sending. Its error is shown only in the card's form.
  const { saving, error, setError, save } = useSaving(CHAT_SEND_FAILED_TEXT);
  // Called without a quote, since the coach does not ask about an exercise; his exercises go out
  // as cards.
  const { text, failed, write, send } = useUnsent(session, messages, 'coach');
  const [inserting, setInserting] = useState(false);
  // Null means that the composer is shown. The box is read-only during a send, because success
  // drops the whole draft, with anything typed in the meantime.
  const [draft, setDraft] = useState<ChatExerciseDraft | null>(null);

  // The delivery step that useUnsent calls with the text from the box. Its answer decides what
  // becomes of that text: true takes it out, false keeps it and marks it as failed.
  async function sendText(body: string): Promise<boolean> {
    // Starts as false and turns true only when the action gives back a message. The flag carries
    // the result out of the callback, because save is only awaited here and its own return value
    // is not used.
    let sent = false;
    await save(async () => {
      sent = (await sendWorkoutMessage({ sessionId: session.id, body })) !== null;
    });
    return sent;
  }

  // Picks out the fields that belong in a message; the draft's source serves only for the note
  // above the box.
  async function sendCard({ body, exerciseId, exercise }: ChatExerciseDraft) {
    // The draft goes only after a result that is not null, so otherwise the explanation stays in
    // the box for another try.
    if (await sendWorkoutMessage({ sessionId: session.id, kind: 'exercise', body, exerciseId, exercise }))
      setDraft(null);
  }

  return (
    <>
      {draft ? (
        <div className="stack stack--tight" data-testid="wc-draft">
          <ChatExerciseLine
            exerciseId={draft.exerciseId}
            exercises={exercises}
            name={draft.exercise.name}
            note={
              draft.source === 'session'
                ? `${formatExercisePlanShort(draft.exercise)} — из плана этой тренировки`
                : 'Из библиотеки — без параметров'
            }
          />
          <Textarea
            rows={3}
            fullWidth
            maxLength={CHAT_MESSAGE_MAX_LENGTH}
            value={draft.body}
            readOnly={saving}
            placeholder="На что смотреть в этом упражнении"
            aria-label="Пояснение к упражнению"
            data-testid="wc-draft-body"
            onChange={({ target }) => setDraft({ ...draft, body: target.value })}
          />
          <p className="small muted">
            Первая фраза — из карточки упражнения. Допишите, на что смотреть именно этому клиенту.
          </p>
          <ChatSendError error={error} />
          <div className="form-row">
            <Button variant="secondary" data-testid="wc-draft-cancel" onClick={() => setDraft(null)}>
              Убрать
            </Button>
            <Button disabled={saving} data-testid="wc-draft-send" onClick={() => save(() => sendCard(draft))}>
              {saving ? 'Отправляется…' : 'Отправить'}
            </Button>
          </div>
        </div>
      ) : (
        <>
          <fieldset className="chip-row" aria-label="Быстрые ответы">
            <Chip size="sm" active data-testid="wc-quick-exercise" onClick={() => setInserting(true)}>
              + Упражнение
            </Chip>
            {CHAT_QUICK_REPLIES.map((reply) => (
              <Chip key={reply} size="sm" data-testid="wc-quick-reply" onClick={() => write({ text: reply })}>
                {reply}
              </Chip>
            ))}
          </fieldset>
          <WorkoutChatComposer
            text={text}
            placeholder="Сообщение клиенту…"
            error={failed ? CHAT_SEND_FAILED_TEXT : null}
            onTextChange={(next) => write({ text: next })}
            onSend={() => send(sendText)}
          />
        </>
      )}
      <ChatInsertExerciseSheet
        open={inserting}
        plan={plan}
        exercises={exercises}
        onClose={() => setInserting(false)}
        onPick={(picked) => {
          // The picked draft replaces any earlier one and brings up the card's form in place of
          // the composer.
          setDraft(picked);
          // An error left by an earlier send would otherwise stand under the new card, which has
          // not been sent yet.
          setError(null);
          setInserting(false);
        }}
      />
    </>
  );
}
