/*
 * Lets an admin read the change log of a coach, narrowed to one client if wanted. The steps are
 * nested: opening the log mounts the coach choice, a chosen coach mounts the client choice, and
 * that mounts the entries. Each step loads its own data when it mounts, so nothing is requested
 * before the log is opened. Keys on the inner components discard their state when the choice above
 * them changes.
 */
import { useCallback, useEffect, useEffectEvent, useState } from 'react';
import { ChangeLogList } from '@/clients/changeLog/ChangeLogList';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { useLoaded } from '@/core/loading/useLoaded';
import {
  adminClientOptionLabel,
  adminCoachHint,
  adminCoachOptionLabel,
  adminLogEntryView,
} from '@/model/admin/adminJournal';
import { joinParts } from '@/model/changeLog/journalValues';
import { listAdminChangeLog, listAdminCoachClients, listAdminCoaches } from '@/persistence/services/adminCalls';
import { useChangeLogPages } from '@/persistence/services/useChangeLogPages';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { FormField } from '@/ui/forms/FormField';
import { Select } from '@/ui/forms/Select';
import { SectionTitle } from '@/ui/layout/Page';
import { LoadFailure } from '@/ui/notices/LoadFailure';

const TEXTS = {
  loading: 'Загружаем журнал…',
  failed: 'Журнал загрузить не удалось — проверьте связь.',
  empty: 'Изменений нет.',
};

export function AdminChangeLog() {
  const [open, setOpen] = useState(false);
  return (
    <section className="stack" data-testid="admin-change-log">
      <SectionTitle>Журнал изменений</SectionTitle>
      <Card variant="section">
        {open ? (
          <CoachChoice />
        ) : (
          <>
            <p className="muted">Изменения любого тренера и его клиентов — чтобы разобрать обращение.</p>
            <Button variant="secondary" data-testid="admin-change-log-open" onClick={() => setOpen(true)}>
              Открыть журнал
            </Button>
          </>
        )}
      </Card>
    </section>
  );
}

function CoachChoice() {
  const auth = useAuthSessionRef();
  // Memoized so that the loader stays the same between renders. The session is read from the ref
  // at the time of the call, so a retry uses the current one.
  const { value: coaches, failed, reload } = useLoaded(useCallback(() => listAdminCoaches(auth.current), [auth]));
  const [coachId, setCoachId] = useState('');
  if (failed) {
    return (
      <LoadFailure testId="admin-change-log-coaches-error" onRetry={reload}>
        Список тренеров загрузить не удалось — проверьте связь.
      </LoadFailure>
    );
  }
  // Covers two cases: no value yet means loading, and an empty array means there are no coaches.
  // The failure check has to come first, or a failed load without a value would look like loading.
  if (!coaches?.length) {
    return (
      <p
        className="muted"
        data-testid={coaches ? 'admin-change-log-coaches-empty' : 'admin-change-log-coaches-loading'}
      >
        {coaches ? 'Тренеров пока нет.' : 'Загружаем тренеров…'}
      </p>
    );
  }
  // Undefined until a coach is picked, which keeps the client choice and its request away. The key
  // on `ClientChoice` remounts it for another coach, so a client picked for the former coach can't
  // be sent with the new id.
  const chosen = coaches.find(({ id }) => id === coachId);
  return (
    <>
      <FormField label="Тренер" helperText={chosen && adminCoachHint(chosen)}>
        <Select
          fullWidth
          value={coachId}
          data-testid="admin-change-log-coach"
          onChange={({ target }) => setCoachId(target.value)}
        >
          <option value="">Выберите тренера</option>
          {coaches.map((coach) => (
            <option key={coach.id} value={coach.id}>
              {adminCoachOptionLabel(coach)}
            </option>
          ))}
        </Select>
      </FormField>
      {chosen && <ClientChoice key={coachId} coachId={coachId} />}
    </>
  );
}

function ClientChoice({ coachId }: { readonly coachId: string }) {
  const auth = useAuthSessionRef();
  // Depends on `coachId` as well, since the request is made for that coach. A failed client list
  // doesn't block the log: the entries below still load for all clients.
  const clients = useLoaded(useCallback(() => listAdminCoachClients(coachId, auth.current), [coachId, auth]));
  // The empty string is the value of the option for all clients, because an option can't hold
  // null. It becomes null on its way to `Entries`.
  const [clientId, setClientId] = useState('');
  return (
    <>
      <FormField label="Клиент">
        <Select
          fullWidth
          value={clientId}
          data-testid="admin-change-log-client"
          onChange={({ target }) => setClientId(target.value)}
        >
          <option value="">Все клиенты</option>
          {clients.value?.map((client) => (
            <option key={client.id} value={client.id}>
              {adminClientOptionLabel(client)}
            </option>
          ))}
        </Select>
      </FormField>
      {clients.failed && (
        <LoadFailure testId="admin-change-log-clients-error" onRetry={clients.reload}>
          Список клиентов загрузить не удалось.
        </LoadFailure>
      )}
      <Entries key={clientId} coachId={coachId} clientId={clientId || null} />
    </>
  );
}

function Entries({ coachId, clientId }: { readonly coachId: string; readonly clientId: string | null }) {
  const auth = useAuthSessionRef();
  // `beforeId` is the cursor for paging, handed over by `useChangeLogPages` for each request.
  const pages = useChangeLogPages((beforeId) => listAdminChangeLog(coachId, clientId, beforeId, auth.current));
  // An effect event lets the effect below call the current `loadMore` without listing it as a
  // dependency, which could start the first page again after a render.
  const loadFirstPage = useEffectEvent(pages.loadMore);
  // Runs on mount alone. Another client still gets a fresh first page because the key on this
  // component mounts it anew.
  useEffect(() => void loadFirstPage(), []);
  return (
    <ChangeLogList pages={pages} texts={TEXTS} testId="admin-change-log">
      {(entry) => {
        // The second argument is true when the log covers all clients, where entries of different
        // clients can stand side by side.
        const { text, when, who, client, device } = adminLogEntryView(entry, clientId === null);
        return (
          <>
            {text}
            <span className="small muted">{joinParts(' · ', when, who, client)}</span>
            {device && (
              <span className="small muted" data-testid="admin-change-log-source">
                {device}
              </span>
            )}
          </>
        );
      }}
    </ChangeLogList>
  );
}
