import { useEffect, useRef } from 'react';
import { BUILD_ENV, getPublicAppOrigin } from '@/core/config/buildSettings';
import { clientInviteLink } from '@/core/linking/inviteCodes';
import { Button } from '@/ui/controls/Button';
import { Modal } from '@/ui/dialogs/Modal';
import { Icon } from '@/ui/icons/Icon';
import { SkeletonBlock } from '@/ui/layout/SkeletonBlock';
import { Callout } from '@/ui/notices/Callout';
import { useInvite } from './useInvite';
import './InviteSheet.css';

interface InviteTarget {
  readonly clientId: string;
  readonly clientName: string;
  readonly hasAccount: boolean;
}

interface InviteSheetProps {
  readonly open: boolean;
  /** The card that the code is for. Null: the general link. */
  readonly target: InviteTarget | null;
  readonly onClose: () => void;
}

export function InviteSheet({ open, target, onClose }: InviteSheetProps) {
  return (
    <Modal open={open} title={target ? `Пригласить: ${target.clientName}` : 'Ссылка для клиентов'} onClose={onClose}>
      <div className="stack" data-testid="invite-sheet">
        <p className="muted">
          {target
            ? 'Одноразовый код на эту карточку. Клиент зарегистрируется и свяжется именно с ней — новой карточки не появится.'
            : 'Общая ссылка. По ней зарегистрируется любой, кому вы её дадите, и у вас появится новая карточка клиента. Тем, у кого карточка уже есть, отправьте код из неё.'}
        </p>
        {target?.hasAccount && (
          <Callout tone="warning" testId="invite-replaces-account">
            По этой карточке уже входят в приложение. Если код введёт кто-то другой, прежний вход закроется.
          </Callout>
        )}
        <Invite key={target?.clientId} clientId={target?.clientId ?? null} />
        {/* The link opens the bot, and the bot opens the deployed application, which has never heard of this code. */}
        {BUILD_ENV === 'local' && (
          <p className="small muted" data-testid="invite-local-hint">
            Это локальная сборка, в Telegram она не откроется. Пусть клиент зарегистрируется на {getPublicAppOrigin()} и
            введёт код или вставит ссылку.
          </p>
        )}
      </div>
    </Modal>
  );
}

/** Keeps one height while it loads, with a code and without one, so that the dialog never jumps. */
function Invite({ clientId }: { readonly clientId: string | null }) {
  const invite = useInvite(clientId);
  const { code, running } = invite;
  const busy = running !== null;
  const root = useRef<HTMLDivElement>(null);
  // The pressed button is disabled while it works and then replaced, and the focus goes with it.
  useEffect(() => {
    if (!busy && document.activeElement === document.body) root.current?.querySelector('button')?.focus();
  }, [busy]);
  return (
    <div ref={root} className="invite">
      {invite.loading ? (
        <p className="invite__ticket muted" role="status">
          <SkeletonBlock width={200} height={28} />
          Загружаю…
        </p>
      ) : invite.loadFailed ? (
        <>
          <p className="invite__ticket error-text" role="alert">
            <Icon name="warning" size={28} />
            Не удалось загрузить приглашения. Проверьте связь.
          </p>
          <Button variant="secondary" onClick={invite.reload}>
            Повторить
          </Button>
        </>
      ) : code ? (
        <>
          <div className="invite__ticket invite__ticket--issued" role="status">
            <span className="invite__code" data-testid="invite-code">
              {code}
            </span>
            <span className="invite__link small muted" data-testid="invite-link">
              {clientInviteLink(code)}
            </span>
          </div>
          <Button disabled={busy} data-testid="invite-send" onClick={() => invite.send(code)}>
            Отправить
          </Button>
          <Button variant="secondary" disabled={busy} onClick={() => invite.copy(code)}>
            Скопировать ссылку
          </Button>
          <Button variant="ghost" disabled={busy} onClick={() => invite.revoke(code)}>
            {running === 'revoke' ? 'Отзываю…' : 'Отозвать'}
          </Button>
        </>
      ) : (
        <div className="invite__ticket muted">
          <Icon name="link" size={28} />
          {clientId ? 'Здесь появится код' : 'Здесь появится ссылка'}
          {/* Not at the bottom: there a second tap would meet «Отозвать». */}
          <Button className="invite__create" disabled={busy} onClick={invite.create}>
            {busy ? 'Создаю…' : `Создать ${clientId ? 'код' : 'ссылку'}`}
          </Button>
        </div>
      )}
      {invite.error && <Callout tone="danger">{invite.error}</Callout>}
    </div>
  );
}
