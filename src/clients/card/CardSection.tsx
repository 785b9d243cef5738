/*
 * Draws a section with an icon, a title and an optional note, action and body. With `fold` the
 * heading becomes a button that reports taps to the owner, who keeps the open state; without it
 * the heading is plain text and the body is always shown.
 */
import type { ReactNode } from 'react';
import { phrase } from '@/ui/controls/Phrase';
import { Icon } from '@/ui/icons/Icon';
import type { IconName } from '@/ui/icons/iconSet';
import './CardSection.css';

interface CardSectionProps {
  readonly icon: IconName;
  readonly title: string;
  /** Quiet words under the title. */
  readonly note?: string;
  /** A small button at the heading's end. */
  readonly action?: ReactNode;
  /** The heading folds the section. */
  readonly fold?: {
    /**
     * Decided by the owner: a tap only calls `onToggle`, and the section changes when a new value
     * comes back.
     */
    readonly open: boolean;
    readonly onToggle: () => void;
    readonly testId: string;
    readonly usage?: string;
  };
  /** For anything but list rows, which reach the edges by themselves. */
  readonly padded?: boolean;
  readonly testId?: string;
  readonly children?: ReactNode;
}

/** A titled group of the client card. */
export function CardSection({ icon, title, note, action, fold, padded, testId, children }: CardSectionProps) {
  // Shared by both forms of the heading, so a folding section and a plain one look alike apart
  // from the chevron.
  const heading = (
    <>
      <Icon name={icon} size={20} />
      <span className="grow">
        {phrase(title)}
        {note && <small className="card-section__note">{note}</small>}
      </span>
    </>
  );
  // The action stands outside the heading's button, since buttons can't be nested and a tap on it
  // mustn't fold the section. A folded body is unmounted, not hidden, so any state kept inside it
  // is lost.
  return (
    <section className="card-section" data-testid={testId}>
      <div className="card-section__head">
        <h3 className="grow">
          {fold ? (
            <button
              type="button"
              className="card-section__title"
              aria-expanded={fold.open}
              data-testid={fold.testId}
              data-usage={fold.usage}
              onClick={() => fold.onToggle()}
            >
              {heading}
              <Icon name="chevron" size={18} className="card-section__chevron" />
            </button>
          ) : (
            <span className="card-section__title">{heading}</span>
          )}
        </h3>
        {action}
      </div>
      {fold?.open !== false && children && (
        <div className={padded ? 'card-section__body stack' : undefined}>{children}</div>
      )}
    </section>
  );
}
