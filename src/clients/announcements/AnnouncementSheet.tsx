/*
 * Composes an announcement or a poll, picks who gets it and sends it. The drafts of both modes
 * live in this component's state, while recipients, validity and the button's label are derived
 * from them on each render. `send` takes those derived values, waits for the delivery, and only
 * then reports it, clears the draft of the mode that was sent and closes the sheet. The picture
 * comes from its own hook, whose unfinished preparation blocks sending.
 */
import { useState } from 'react';
import { useToday } from '@/core/dates/useClock';
import { useLoaded } from '@/core/loading/useLoaded';
import { BROADCAST_TEXT_LIMIT } from '@/model/announcements/announcements';
import {
  BROADCAST_AUDIENCES,
  type BroadcastAudience,
  broadcastRecipients,
  clientsDativeWord,
} from '@/model/announcements/audience';
import { validatePoll } from '@/model/announcements/polls';
import { selectableClients } from '@/model/clients/clientChoice';
import { toggleInList } from '@/model/regulation/clauseEditing';
import { useAppActions, useAppSelector } from '@/state/store/storeHooks';
import { Chip } from '@/ui/controls/Chip';
import { SegmentedControl } from '@/ui/controls/SegmentedControl';
import { Modal } from '@/ui/dialogs/Modal';
import { Form } from '@/ui/forms/Form';
import { FormField } from '@/ui/forms/FormField';
import { Textarea } from '@/ui/forms/Textarea';
import { useToast } from '@/ui/notices/ToastProvider';
import { AnnouncementPicture, useAnnouncementPicture } from './AnnouncementPicture';
import { EMPTY_POLL, PollFields } from './PollFields';

/**
 * The switch between these is drawn only when the store offers `sendPoll`; without it the sheet
 * stays in its initial text mode.
 */
const MODES = [
  { value: 'text', label: 'Объявление', testId: 'announcement-mode-text' },
  { value: 'poll', label: 'Опрос', testId: 'announcement-mode-poll' },
] as const;

/**
 * `onPollSent` is called after a poll has gone out and before `onClose`, and not for an
 * announcement. `onClose` also serves cancelling, so it says nothing about whether anything was
 * sent.
 */
interface AnnouncementSheetProps {
  readonly open: boolean;
  readonly onClose: () => void;
  readonly onPollSent: () => void;
}

/** A word to many clients at once. What was written stays when the sheet is closed, until it is sent. */
export function AnnouncementSheet({ open, onClose, onPollSent }: AnnouncementSheetProps) {
  const { sendAnnouncement, sendPoll, loadAccountClientIds } = useAppActions();
  // A closed sheet passes null in place of the loader, so the account ids are asked for only while
  // it is open.
  const accountIds = useLoaded(open ? loadAccountClientIds : null).value;
  const { showToast } = useToast();
  const clients = useAppSelector((state) => state.clients);
  const sessions = useAppSelector((state) => state.sessions);
  const today = useToday();
  const [mode, setMode] = useState<'text' | 'poll'>('text');
  const [audience, setAudience] = useState<BroadcastAudience>('active');
  // Picks are kept apart from the audience, so switching to another group and back to the personal
  // one finds them still selected.
  const [pickedIds, setPickedIds] = useState<readonly string[]>([]);
  const [text, setText] = useState('');
  const [pollDraft, setPollDraft] = useState(EMPTY_POLL);
  const [sending, setSending] = useState(false);
  const picture = useAnnouncementPicture(open);

  const isPoll = mode === 'poll';
  // Worked out anew on each render while the sheet is open, so the names shown, the count on the
  // button and the ids sent come from the same list. A closed sheet skips the work and has an
  // empty list.
  const recipients = open ? broadcastRecipients(audience, clients, sessions, today, new Set(pickedIds)) : [];
  // Null means that the draft can't be sent as it stands, which keeps the button disabled through
  // `ready`.
  const poll = validatePoll(pollDraft.question, pollDraft.options, pollDraft.allowOwn);
  // Stays 0 until the account ids have arrived, otherwise everyone would be counted as lacking the
  // app. With 5 recipients of whom 3 have accounts, it is 2.
  const withoutApp = accountIds ? recipients.filter(({ id }) => !accountIds.has(id)).length : 0;
  const body = text.trim();
  // The limit applies to the trimmed text, which is also what gets sent. The text field accepts up
  // to twice the limit, so a somewhat longer paste isn't cut at the limit but stays whole, with an
  // error, for the coach to shorten.
  const tooLong = body.length > BROADCAST_TEXT_LIMIT;
  // Only the current mode is judged: an overlong announcement left in the other mode doesn't hold
  // back a poll.
  const ready = isPoll ? poll !== null : body !== '' && !tooLong;

  // A rejected request leaves the function at the `await`, so the draft, the picture and the
  // picked clients are kept, the sheet stays open, and another try can send the same content.
  async function send() {
    const ids = recipients.map(({ id }) => id);
    setSending(true);
    const request = isPoll ? poll && sendPoll?.(ids, poll) : sendAnnouncement?.(ids, body, picture.jpeg);
    // The flag is reset on success and failure alike, before anything below runs. Until then it
    // disables the submit button and the picture's buttons.
    const delivery = await request?.finally(() => setSending(false));
    // A missing or zero Telegram count adds nothing to the toast; a count of 3 adds «. В Telegram
    // — 3».
    const inTelegram = delivery?.telegram ? `. В Telegram — ${delivery.telegram}` : '';
    showToast(`${isPoll ? 'Опрос отправлен' : 'Объявление отправлено'}${inTelegram}`);
    // Only what was sent is cleared. After a poll, an announcement text written earlier is still
    // there, and the sheet goes back to the text mode for its next opening.
    if (isPoll) {
      setPollDraft(EMPTY_POLL);
      setMode('text');
      onPollSent();
    } else {
      setText('');
      picture.remove();
    }
    // The chosen audience is kept, but its personal picks start afresh, so the next message
    // doesn't go to the same people unnoticed.
    setPickedIds([]);
    onClose();
  }

  // Preparation is checked first and in both modes, since a picture in progress disables the
  // button for a poll too. With 5 recipients the label holds the number and a word declined for
  // it; with none it is the bare verb, next to a disabled button.
  function sendLabel(): string {
    if (picture.preparing) return 'Подготовка картинки…';
    const count = recipients.length;
    return count > 0 ? `Отправить${isPoll ? ' опрос' : ''} ${count} ${clientsDativeWord(count)}` : 'Отправить';
  }

  return (
    <Modal
      open={open}
      title={isPoll ? 'Опрос клиентам' : 'Объявление клиентам'}
      usage="sheet:announcement"
      onClose={onClose}
    >
      <Form
        submitLabel={sendLabel()}
        busyLabel="Отправляем…"
        submitDisabled={!ready || recipients.length === 0 || picture.preparing || sending}
        submitTestId="announcement-send"
        failureText="Не удалось отправить. Проверьте связь и попробуйте ещё раз"
        error={isPoll ? null : picture.error}
        errorTestId="announcement-error"
        onSubmit={send}
        onCancel={onClose}
      >
        {sendPoll && <SegmentedControl label="Что отправить" options={MODES} value={mode} onChange={setMode} />}
        <p className="small muted">
          {isPoll
            ? 'Клиенты ответят на главной в приложении, итоги появятся здесь, в «Клиентах». Включившим уведомления придёт и в Telegram.'
            : 'Клиенты неделю будут видеть его на главной в приложении, а включившим уведомления оно придёт и в Telegram.'}
        </p>
        <fieldset className="row row--wrap" aria-label="Кому">
          {BROADCAST_AUDIENCES.map(({ id, label }) => (
            <Chip
              key={id}
              active={id === audience}
              data-testid={`announcement-audience-${id}`}
              onClick={() => setAudience(id)}
            >
              {label}
            </Chip>
          ))}
        </fieldset>
        {audience === 'personal' ? (
          <fieldset
            className="announcement__people row row--wrap"
            aria-label="Клиенты"
            data-testid="announcement-pick-list"
          >
            {selectableClients(clients).map(({ id, name }) => {
              // The opposite of the current state is passed to `toggleInList`, so a tap on a
              // picked client takes the id out and a tap on another adds it.
              const picked = pickedIds.includes(id);
              return (
                <Chip
                  key={id}
                  active={picked}
                  data-testid="announcement-pick"
                  onClick={() => setPickedIds(toggleInList(pickedIds, id, !picked))}
                >
                  <span className="truncate">{name}</span>
                </Chip>
              );
            })}
          </fieldset>
        ) : (
          <p className="announcement__recipients small muted" data-testid="announcement-recipients">
            {recipients.map(({ name }) => name).join(', ') || 'В этой группе сейчас никого нет'}
          </p>
        )}
        {withoutApp > 0 && (
          <p className="small muted" data-testid="announcement-without-app">
            Ещё без приложения: {withoutApp}. {isPoll ? 'Опрос' : 'Объявление'} они увидят, только если подключатся в
            течение {isPoll ? 'двух недель' : 'недели'}.
          </p>
        )}
        {isPoll ? (
          <PollFields poll={pollDraft} onChange={setPollDraft} />
        ) : (
          <>
            <FormField label="Текст" required error={tooLong ? `Длиннее ${BROADCAST_TEXT_LIMIT} символов` : null}>
              <Textarea
                rows={5}
                fullWidth
                maxLength={2 * BROADCAST_TEXT_LIMIT}
                value={text}
                placeholder="Например: 10 октября зал закрыт, тренировки переносим"
                data-testid="announcement-text"
                onChange={({ target }) => setText(target.value)}
              />
            </FormField>
            <AnnouncementPicture picture={picture} disabled={sending} />
          </>
        )}
      </Form>
    </Modal>
  );
}
