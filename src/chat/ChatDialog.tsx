import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { IconButton } from '@/ui/controls/IconButton';
import { FullScreenDialog } from '@/ui/dialogs/FullScreenDialog';
import { Icon } from '@/ui/icons/Icon';
import './ChatDialog.css';

interface ChatDialogProps {
  readonly title: string;
  readonly testId: string;
  readonly backLabel?: string | undefined;
  readonly onClose: () => void;
  /** With whom, and about which workout. */
  readonly about: ReactNode;
  /** That the chat could not be refreshed. */
  readonly failure: ReactNode;
  /** A new message brings the feed to its end. */
  readonly messageCount: number;
  readonly feed: ReactNode;
  readonly foot: ReactNode;
  /** Sheets that open over the chat. */
  readonly children: ReactNode;
}

/** The frame of a workout's chat for either role: the composer stays above the keyboard. */
export function ChatDialog(props: ChatDialogProps) {
  const { title, testId, backLabel = 'Назад', onClose, messageCount } = props;
  const body = useRef<HTMLElement>(null);
  useLayoutEffect(() => {
    if (messageCount > 0) body.current?.scrollTo({ top: 0 });
  }, [messageCount]);

  return (
    <FullScreenDialog label={title} testId={testId} onClose={onClose}>
      <div className="chat-dialog__head">
        <div className="row">
          <IconButton aria-label={backLabel} data-testid={`${testId}-back`} onClick={() => onClose()}>
            <Icon name="screenBack" size={20} />
          </IconButton>
          <h2>{title}</h2>
        </div>
        <div className="chat-dialog__about">{props.about}</div>
        {props.failure}
      </div>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: a long chat is scrolled with the keyboard too. */}
      <section ref={body} className="chat-dialog__body" tabIndex={0} aria-label="Переписка">
        {props.feed}
      </section>
      <div className="chat-dialog__foot stack">{props.foot}</div>
      {props.children}
    </FullScreenDialog>
  );
}
