/*
 * Lists polls with how many clients answered and opens a sheet with the full results of one. The
 * loaded polls pass through `known`, which keeps the last good value, and are summarised into
 * entries; the list and the sheet both read those entries. Opening a poll also asks for fresh
 * data, so the sheet shows what is known at first and is updated when the answer comes.
 */
import { useState } from 'react';
import { formatDayMonth } from '@/core/dates/dateTexts';
import { toLocalDateFromIso } from '@/core/dates/localDate';
import { type Loaded, useLoaded } from '@/core/loading/useLoaded';
import { type PollSummaryEntry, summarizePolls } from '@/model/announcements/polls';
import type { ClientPoll } from '@/model/records/poll';
import { byId } from '@/model/slices/sliceIndex';
import { useAppActions, useAppSelector } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { ProgressBar } from '@/ui/controls/ProgressBar';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { ProfileRowIcon } from '@/ui/layout/ProfileRowIcon';
import { LoadFailure } from '@/ui/notices/LoadFailure';
import './announcements.css';

/**
 * With 5 polls the list starts with 2 rows and a button naming all 5; with 2 or fewer there is no
 * button.
 */
const POLLS_SHOWN_FIRST = 2;

export function PollResults({ polls }: { readonly polls: Loaded<readonly ClientPoll[]> }) {
  // Goes one way: once all polls are shown, nothing here folds the list again.
  const [expanded, setExpanded] = useState(false);
  // Holds the poll's id and not its entry, because entries are built anew from each loaded value.
  const sheet = useRecordSheet<string>();
  // What was known outlasts a question that fails.
  const [known, setKnown] = useState(polls.value);
  // Setting state during render is allowed here because the comparison stops it after one pass. An
  // empty value, as before the first load, never replaces what is known.
  if (polls.value && polls.value !== known) setKnown(polls.value);
  const entries = summarizePolls(known ?? []);
  // Looked up on each render, so an open sheet follows a reload. If the id is no longer among the
  // entries, the sheet has no summary to draw.
  const shown = entries.find(({ pollId }) => pollId === sheet.record);
  // Used in two places: alone when there is nothing to list, and inside the sheet above the older
  // results. With a list on the page and the sheet closed, a failed reload is not shown.
  const failure = polls.failed && (
    <LoadFailure testId="poll-results-error" onRetry={polls.reload}>
      Не удалось загрузить итоги опросов. Проверьте связь.
    </LoadFailure>
  );
  // Without a failure this is `false`, which React draws as nothing, so loading and having no
  // polls both leave the place empty.
  if (entries.length === 0) return failure;

  // The reload isn't awaited, so the sheet opens at once even on a slow connection.
  function open({ pollId }: PollSummaryEntry) {
    polls.reload();
    sheet.show(pollId);
  }

  return (
    <>
      <Card variant="flat-list">
        {entries.slice(0, expanded ? undefined : POLLS_SHOWN_FIRST).map((entry) => (
          <ListRow
            key={entry.pollId}
            leading={<ProfileRowIcon name="chart" tone="info" />}
            data-testid="poll-card"
            onClick={() => open(entry)}
          >
            <RowText
              title={`Опрос: ${entry.question}`}
              note={`Ответили ${entry.answered} из ${entry.total} · Итоги →`}
            />
          </ListRow>
        ))}
      </Card>
      {!expanded && entries.length > POLLS_SHOWN_FIRST && (
        <Button variant="ghost" size="sm" data-testid="poll-show-all" onClick={() => setExpanded(true)}>
          Все опросы ({entries.length})
        </Button>
      )}
      <BottomSheet open={sheet.open} title="Итоги опроса" onClose={sheet.close}>
        <div className="stack">
          {failure}
          {shown && <PollSummary entry={shown} />}
        </div>
      </BottomSheet>
    </>
  );
}

/**
 * Bars show the share of those who answered, not of all who were asked: 3 votes for an option with
 * 4 answers out of 10 clients fill 75 percent, not 30. With no answers yet the bar is set to 0,
 * which avoids dividing by zero.
 */
function PollSummary({ entry }: { readonly entry: PollSummaryEntry }) {
  const { answered, total, own, waiting } = entry;
  const clients = useAppSelector((state) => state.clients);
  const accountIds = useLoaded(useAppActions().loadAccountClientIds).value;
  // Counts only clients who haven't answered, which is why the line drawn from it says «Из них».
  // It stays empty until the account ids are loaded, so nobody is listed as lacking the app too
  // early.
  const withoutApp = accountIds ? waiting.filter((id) => !accountIds.has(id)) : [];
  // An answer can outlive its client's record in this list; such an id gets a general word in
  // place of a name.
  const nameOf = (clientId: string) => byId(clients).get(clientId)?.name ?? 'Клиент';
  return (
    <div className="poll-summary stack stack--loose" data-testid="poll-summary">
      <div>
        <h3>{entry.question}</h3>
        <p className="small muted">
          {formatDayMonth(toLocalDateFromIso(entry.createdAt))} · ответили {answered} из {total}
        </p>
      </div>
      {entry.byOption.map(({ option, clientIds }, index) => (
        <div key={index} className="stack stack--tight" data-testid="poll-summary-option">
          <p className="row">
            <span className="grow">{option}</span> <b>{clientIds.length}</b>
          </p>
          <ProgressBar percent={answered > 0 ? (100 * clientIds.length) / answered : 0} />
          {clientIds.length > 0 && <p className="small muted">{clientIds.map(nameOf).join(', ')}</p>}
        </div>
      ))}
      {entry.allowOwn && (
        <div data-testid="poll-summary-own">
          <p>Свой ответ — {own.length}</p>
          {own.map(({ clientId, text }) => (
            <p key={clientId} className="small muted">
              {nameOf(clientId)}: «{text}»
            </p>
          ))}
        </div>
      )}
      <p className="small muted" data-testid="poll-summary-waiting">
        {waiting.length === 0 ? 'Ответили все' : `Ещё не ответили: ${waiting.map(nameOf).join(', ')}`}
      </p>
      {withoutApp.length > 0 && (
        <p className="small muted">Из них ещё без приложения: {withoutApp.map(nameOf).join(', ')}</p>
      )}
    </div>
  );
}
