/*
 * Shows the coach's polls and takes the client's answer to each. Whether answeredAt is set decides
 * between the form and the stored answer. Sending goes to the server first, then amends the poll
 * in the bundle, which swaps the form for the answer, and last tells the coach.
 */
import { useState } from 'react';
import { useClientWrite, useTellCoach } from '@/client-app/data/useClientWrite';
import { NoticeCard } from '@/client-app/home/NoticeCard';
import type { BundleProps } from '@/client-app/shell/places';
import { useMinute } from '@/core/dates/useClock';
import { pollAnswerText, visibleClientPolls } from '@/model/announcements/polls';
import { coachFirstName } from '@/model/chat/chatTexts';
import type { ClientPoll } from '@/model/records/poll';
import { amendById } from '@/model/slices/listEdits';
import { rpcAnswerPoll } from '@/persistence/client/myPolls';
import { Button } from '@/ui/controls/Button';
import { Textarea } from '@/ui/forms/Textarea';
import { Callout } from '@/ui/notices/Callout';
import './ClientPolls.css';

/** Stands among the indexes of the options. */
const POLL_OWN_ANSWER = -1;
const OWN_ANSWER_MAX_LENGTH = 500;

export function ClientPolls(bundle: BundleProps) {
  const polls = visibleClientPolls(bundle.data.polls, useMinute());
  if (polls.length === 0) return null;
  // A null choice means that he wrote his own text. The test is against null because 0 is the
  // index of the first option and would pass for no choice in a plain truth test.
  return (
    <div className="stack" data-testid="client-polls">
      {polls.map((poll) => (
        <NoticeCard
          key={poll.id}
          icon="chart"
          tone={poll.answeredAt ? 'success' : 'primary'}
          title={`Опрос — ${coachFirstName(bundle.data.coachName)}`}
          testId={poll.answeredAt ? 'client-poll-answered' : 'client-poll'}
        >
          <p className="poll__question">{poll.question}</p>
          {poll.answeredAt ? (
            <p className="muted">
              Ваш ответ: «{poll.choice === null ? poll.ownText : poll.options[poll.choice]}». Тренер его видит
            </p>
          ) : (
            <PollAnswer poll={poll} {...bundle} />
          )}
        </NoticeCard>
      ))}
    </div>
  );
}

/**
 * Rendered once per unanswered poll, so the choice, the typed text and the error of one do not
 * touch another.
 */
function PollAnswer({ poll, data, updateData }: BundleProps & { readonly poll: ClientPoll }) {
  const write = useClientWrite();
  const tellCoach = useTellCoach(data.coachUserId);
  const [chosen, setChosen] = useState<number | null>(null);
  // Kept here and not in the text field, so the words survive a switch to another option and back.
  const [typed, setTyped] = useState('');
  const isOwn = chosen === POLL_OWN_ANSWER;
  // The value is the option's index in poll.options, which is sent as the choice and later used to
  // look the text up again. Two options get 0 and 1, and the own answer, if allowed, follows with
  // -1.
  const options = poll.options.map((label, value) => ({ label, value, testId: 'client-poll-option' }));
  if (poll.allowOwn) options.push({ label: 'Свой ответ', value: POLL_OWN_ANSWER, testId: 'client-poll-own' });

  function send() {
    // Also narrows chosen to a number for the answer built next.
    if (chosen === null) return;
    const answer = isOwn ? { ownText: typed.trim() } : { choice: chosen };
    void write.run({
      failureText: 'Не удалось отправить ответ. Проверьте связь и попробуйте ещё раз',
      async send(session) {
        // If this call fails, the lines after it do not run: the poll stays unanswered and the
        // form keeps what he entered for another try.
        const answeredAt = await rpcAnswerPoll(poll.id, answer, session);
        // Both fields start as null and the answer overrides one of them, so picking the second
        // option stores choice 1 with a null ownText.
        const stored = { choice: null, ownText: null, ...answer, answeredAt };
        // The updater works on the bundle as it is now, not as it was before the wait, so changes
        // made meanwhile are kept.
        updateData((now) => ({ ...now, polls: amendById(now.polls, poll.id, stored) }));
        tellCoach(pollAnswerText(poll, answer));
      },
    });
  }

  // The poll id as the radio name keeps the groups of several polls apart. The button's check
  // trims the text just as send does, so an own answer of spaces alone cannot be sent.
  return (
    <>
      <div className="stack stack--tight" role="radiogroup" aria-label={poll.question}>
        {options.map(({ label, value, testId }) => (
          <label key={value} className="poll__option" data-testid={testId}>
            <input type="radio" name={poll.id} checked={chosen === value} onChange={() => setChosen(value)} />
            <span className="grow">{label}</span>
          </label>
        ))}
      </div>
      {isOwn && (
        <Textarea
          rows={2}
          maxLength={OWN_ANSWER_MAX_LENGTH}
          placeholder="Напишите свой ответ"
          aria-label="Свой ответ"
          value={typed}
          data-testid="client-poll-own-text"
          onChange={({ target }) => setTyped(target.value)}
        />
      )}
      {write.error && <Callout tone="danger">{write.error}</Callout>}
      <Button
        disabled={write.busy || chosen === null || (isOwn && typed.trim() === '')}
        data-testid="client-poll-send"
        onClick={send}
      >
        {write.busy ? 'Отправляем…' : 'Ответить'}
      </Button>
    </>
  );
}
