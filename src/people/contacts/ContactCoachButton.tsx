/*
 * Shows a button that leads to a person's messengers and phone. `contactLinks` turns the contacts
 * into links; with a single link and no message a press opens it at once, otherwise a sheet lists
 * them. Choosing one there goes through `follow`, which decides how the message travels and
 * whether the sheet closes.
 */
import { useState } from 'react';
import { openContactLink } from '@/core/telegram/telegramLinks';
import { copyText } from '@/core/text/copyText';
import { type ContactLink, type Contacts, contactLinks } from '@/model/profile/contacts';
import { classNames } from '@/ui/classNames';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { IconButton } from '@/ui/controls/IconButton';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';
import { Icon } from '@/ui/icons/Icon';
import type { IconName } from '@/ui/icons/iconSet';
import { ProfileRowIcon } from '@/ui/layout/ProfileRowIcon';
import './ContactCoachButton.css';

/**
 * Keyed by the link's `id`: a new kind of link needs a tone here.
 */
const LINK_TONES = { telegram: 'info', call: 'primary', whatsapp: 'success' } as const;
const COPIED = 'Текст скопирован — вставьте его в чат.';
const NOT_COPIED = 'Не удалось скопировать текст — выделите его выше и скопируйте.';

interface ContactCoachButtonProps {
  readonly contact: Contacts;
  readonly title?: string | undefined;
  readonly testId?: string | undefined;
  readonly icon?: IconName | undefined;
  readonly className?: string | undefined;
  /** A text to send. WhatsApp takes it with the link; for Telegram it is copied. */
  readonly message?: string | undefined;
  /**
   * `round` wins when `iconOnly` is given too; with neither it is a plain secondary button.
   */
  readonly round?: boolean | undefined;
  readonly iconOnly?: boolean | undefined;
}

/** The ways to reach a person: the client's to his coach, and the coach's to a client. */
export function ContactCoachButton(props: ContactCoachButtonProps) {
  const { contact, title = 'Связаться с тренером', testId = 'client-contact-coach', icon, className, message } = props;
  const [open, setOpen] = useState(false);
  const [copyNote, setCopyNote] = useState<string | null>(null);
  const links = contactLinks(contact);
  const [first] = links;
  // Without any way to reach the person there is no button at all. The hooks stand above this
  // return, since React needs them to run in the same order on each render.
  if (!first) return null;

  const press = () => {
    // A note left from an earlier copy would otherwise show again when the sheet opens.
    setCopyNote(null);
    // With a message even a single link opens the sheet, because the text and the note about
    // copying are shown there.
    if (links.length === 1 && !message) openContactLink(first.url);
    else setOpen(true);
  };

  function follow({ id, url }: ContactLink) {
    // For Telegram with a message the sheet stays open, so that the note has a place to appear and
    // the text can still be selected by hand. The copy is not awaited: the link opens in the same
    // press.
    if (id === 'telegram' && message) void copyText(message).then((done) => setCopyNote(done ? COPIED : NOT_COPIED));
    else setOpen(false);
    // Encoding keeps the text in one parameter: "a & b" goes as "a%20%26%20b", while a bare "&"
    // would end it. The `?` supposes that the WhatsApp address has no query of its own.
    openContactLink(id === 'whatsapp' && message ? `${url}?text=${encodeURIComponent(message)}` : url);
  }

  const button = { className, 'data-testid': testId, onClick: press };
  return (
    <>
      {props.round ? (
        <Button {...button} variant="success" size="sm" className={classNames('client-coach-action', className)}>
          <Icon name={icon ?? 'message'} size={16} />
          {title}
        </Button>
      ) : props.iconOnly ? (
        <IconButton {...button} aria-label={title}>
          <Icon name={icon ?? 'message'} size={20} />
        </IconButton>
      ) : (
        <Button {...button} variant="secondary">
          {icon && <Icon name={icon} size={18} />}
          {title}
        </Button>
      )}
      <BottomSheet open={open} title={title} onClose={() => setOpen(false)}>
        <div className="stack" data-testid="client-contact-sheet">
          {message && (
            <Card variant="muted" data-testid="client-contact-message">
              {message}
            </Card>
          )}
          <div className="contact-links">
            {links.map((link) => (
              <ListRow
                key={link.id}
                data-testid={`client-contact-${link.id}`}
                leading={<ProfileRowIcon name={link.id === 'call' ? 'phone' : 'message'} tone={LINK_TONES[link.id]} />}
                trailing={<Icon name="chevron" size={18} />}
                onClick={() => follow(link)}
              >
                <RowText title={link.label} note={link.detail} />
                {link.id === 'telegram' && message && (
                  <span className="small muted">текст скопируется — вставьте в чат</span>
                )}
              </ListRow>
            ))}
          </div>
          {copyNote && (
            <p className="small muted" role="status" data-testid="client-contact-copy-note">
              {copyNote}
            </p>
          )}
        </div>
      </BottomSheet>
    </>
  );
}
