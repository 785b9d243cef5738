/*
 * Shows the people who came by a client's link and lets the coach accept or decline them. A press
 * on a row opens a sheet with the details; accepting is done from there, while declining closes it
 * and goes through a second confirmation. The two answers fail differently: accepting keeps its
 * sheet open and shows the error inside, but declining has closed its window by then and reports
 * by toast.
 */
import { pendingFriendRequests } from '@/model/clients/friendRequests';
import { didVerb } from '@/model/profile/personName';
import type { FriendRequest } from '@/model/records/client';
import { byId } from '@/model/slices/sliceIndex';
import { useAppActions, useAppSelector } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';
import { ConfirmModal } from '@/ui/dialogs/ConfirmModal';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { useSaving } from '@/ui/forms/useSaving';
import { SectionCard } from '@/ui/layout/SectionCard';
import { Callout } from '@/ui/notices/Callout';
import { useToast } from '@/ui/notices/ToastProvider';
import { PersonRow } from './PersonRow';

export function FriendRequestsCard() {
  // The list is filtered outside the selector, which returns the stored value itself. A selector
  // that built a new array would look changed on each call.
  const pending = pendingFriendRequests(useAppSelector((state) => state.friendRequests));
  const clients = useAppSelector((state) => state.clients);
  const { acceptFriendRequest, declineFriendRequest } = useAppActions();
  const { showToast } = useToast();
  // One saving state serves all requests, so its error has to be cleared when another sheet is
  // opened.
  const { saving, error, setError, save } = useSaving(
    'Не удалось принять заявку. Проверьте связь и попробуйте ещё раз.',
  );
  const sheet = useRecordSheet<FriendRequest>();
  // Separate from the first sheet, so that the confirmation keeps its own request after that sheet
  // has closed.
  const declining = useRecordSheet<FriendRequest>();
  // The record is kept apart from the open flag: content is drawn while there is a record, and
  // open tells the sheet whether to show it.
  const shown = sheet.record;

  function referrerLine({ referrerClientId }: FriendRequest): string {
    // A request may have no referrer, or one who is not among the clients. Both cases end in the
    // general wording about a link.
    const referrer = referrerClientId ? byId(clients).get(referrerClientId) : undefined;
    return referrer ? `${didVerb('Пригласил', referrer.gender)}: ${referrer.name}` : 'По ссылке клиента';
  }

  async function accept({ id, name }: FriendRequest) {
    // A failure here leaves the function before the sheet is closed, so the coach sees the error
    // in place and can try again. It is passed on to save, which the button wraps around this
    // call.
    const outcome = await acceptFriendRequest(id);
    sheet.close();
    // The call can succeed without adding a client. An outcome other than 'accepted' is told as
    // the friend being connected by another link.
    showToast(outcome === 'accepted' ? `${name} — теперь ваш клиент` : `${name} уже подключён(а) по другой ссылке`);
  }

  function decline() {
    // The window closes before the request is sent, without waiting for the answer. The record is
    // still read from this render's value.
    declining.close();
    if (!declining.record) return;
    // With no open window to hold an error, the failure goes to a toast. The catch also keeps the
    // rejection from going unhandled, since the promise is not awaited.
    declineFriendRequest(declining.record.id).catch(() =>
      showToast('Не удалось отклонить заявку. Проверьте связь и попробуйте ещё раз.', 'error'),
    );
  }

  return (
    <>
      {pending.length > 0 && (
        <SectionCard icon="userPlus" title="Друзья клиентов" count={pending.length} testId="friend-requests">
          {pending.map((request) => (
            <PersonRow
              key={request.id}
              person={request}
              title={request.name}
              note={referrerLine(request)}
              data-testid={`friend-request-${request.id}`}
              onClick={() => {
                // Without this, a failed attempt with one friend would show its error in the sheet
                // of the next.
                setError(null);
                sheet.show(request);
              }}
            />
          ))}
        </SectionCard>
      )}
      {shown && (
        <BottomSheet open={sheet.open} title="Заявка от друга" onClose={sheet.close}>
          <div className="stack" data-testid="friend-request-sheet">
            <PersonRow person={shown} title={shown.name} note={referrerLine(shown)} />
            <Callout>
              {shown.wasClient
                ? 'Раньше был вашим клиентом — награды за него не будет.'
                : 'Примете — карточка появится в «Клиентах». Когда друг оплатит первый блок, подскажем выдать награду.'}
            </Callout>
            {error && (
              <Callout tone="danger" testId="friend-request-error">
                {error}
              </Callout>
            )}
            <Button
              size="lg"
              disabled={saving}
              data-testid="friend-request-accept"
              onClick={() => save(() => accept(shown))}
            >
              Принять
            </Button>
            <Button
              variant="ghost"
              disabled={saving}
              data-testid="friend-request-decline"
              onClick={() => {
                // The sheet closes first, so the confirmation does not open on top of it. The
                // request is handed over explicitly through shown.
                sheet.close();
                declining.show(shown);
              }}
            >
              Отклонить
            </Button>
          </div>
        </BottomSheet>
      )}
      <ConfirmModal
        open={declining.open}
        title="Отклонить заявку"
        message={`${declining.record?.name} увидит, что вы не приняли заявку.`}
        confirmLabel="Отклонить"
        variant="danger"
        onConfirm={decline}
        onCancel={declining.close}
      />
    </>
  );
}
