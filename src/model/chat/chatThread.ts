/*
 * Turns the messages of a chat into one flat list of rows, oldest first, with day headings, an
 * unread divider and notes on planned weights that have changed. buildChatThread sorts once and
 * hands that order to planChangeNotes, which returns its notes by message id. The walk over the
 * messages then places each note right under its message.
 */
import { toLocalDateFromIso } from '@/core/dates/localDate';
import { formatNumberRu } from '@/core/text/numbers';
import type { MessageAuthor, WorkoutMessage } from '@/model/records/message';
import { NONE } from '@/model/slices/sliceIndex';
import { UNNAMED_EXERCISE } from '@/model/workouts/workoutRecords';
import { oldestFirst } from './chatMessages';
import { formatChatDay } from './chatTexts';

export type ChatThreadItem =
  | { readonly kind: 'day'; readonly key: string; readonly label: string }
  | { readonly kind: 'unread'; readonly key: 'unread' }
  | { readonly kind: 'message'; readonly key: string; readonly message: WorkoutMessage; readonly mine: boolean }
  | { readonly kind: 'plan-change'; readonly key: string; readonly text: string };

/** An exercise as the session's plan has it now. */
interface ChatPlanEntry {
  readonly exerciseId: string;
  readonly name: string;
  readonly weight: number | null;
}

export function buildChatThread(
  messages: readonly WorkoutMessage[],
  viewer: MessageAuthor,
  now: Date,
  plan: readonly ChatPlanEntry[] = NONE,
  unreadFromId: string | null = null,
): ChatThreadItem[] {
  const sorted = oldestFirst(messages);
  const notes = planChangeNotes(sorted, plan);
  const thread: ChatThreadItem[] = [];
  let previousDay: string | undefined;
  for (const message of sorted) {
    const day = toLocalDateFromIso(message.createdAt);
    if (day !== previousDay)
      thread.push({ kind: 'day', key: `day-${day}`, label: formatChatDay(message.createdAt, now) });
    previousDay = day;
    // Comes after the day heading, so when the first unread message opens a new day, the heading
    // stands above the divider.
    if (message.id === unreadFromId) thread.push({ kind: 'unread', key: 'unread' });
    thread.push({ kind: 'message', key: message.id, message, mine: message.author === viewer });
    const text = notes.get(message.id);
    if (text) thread.push({ kind: 'plan-change', key: `change-${message.id}`, text });
  }
  return thread;
}

/** By message id. A card is frozen, so the last one about an exercise says when the planned weight has moved on. */
function planChangeNotes(sorted: readonly WorkoutMessage[], plan: readonly ChatPlanEntry[]): Map<string, string> {
  const notes = new Map<string, string>();
  // The map leaves one entry per exercise; when an exerciseId repeats in the plan, the last entry
  // wins.
  for (const { exerciseId, name, weight } of new Map(plan.map((entry) => [entry.exerciseId, entry])).values()) {
    const card = sorted.findLast((message) => message.exerciseId === exerciseId && message.exercise);
    const was = card?.exercise?.weight ?? null;
    // A weight missing on either side gives no note, nor does an equal one; a card with 40 and a
    // plan with 42.5 gives one.
    if (!card || weight === null || was === null || weight === was) continue;
    const title = name || card.exercise?.name || UNNAMED_EXERCISE;
    // A message carries one exerciseId, so two exercises cannot write their notes to the same
    // card.
    notes.set(card.id, `Сейчас в плане: ${title} ${formatNumberRu(weight, 3)} кг (было ${formatNumberRu(was, 3)})`);
  }
  return notes;
}
