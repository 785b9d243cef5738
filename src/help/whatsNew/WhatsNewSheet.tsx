/*
 * Draws notes in a modal, either as the news of one version or as the history of several. What an
 * item carries decides what its Note offers: a way to its place, drawn steps or a reel of
 * screenshots. A followed note goes up through onGo with its version and tone, so whoever shows it
 * next needs nothing more from this list.
 */
import { Fragment, useState } from 'react';
import { Badge } from '@/ui/controls/Badge';
import { Button } from '@/ui/controls/Button';
import { Modal } from '@/ui/dialogs/Modal';
import { Icon } from '@/ui/icons/Icon';
import { HowItWorks } from './HowItWorks';
import { NoteTile, TONE_COUNT } from './NoteTile';
import { reelFrames, reelKey, WHATS_NEW_SHOTS } from './reel/reelFrames';
import { ScreenshotReel } from './reel/ScreenshotReel';
import type { NewsRole, WhatsNewEntry, WhatsNewItem } from './whatsNewItem';
import './WhatsNewSheet.css';

export interface FollowedNote {
  readonly item: WhatsNewItem;
  /**
   * Required here, though an item may lack it: only a note with a place to go can be followed.
   */
  readonly go: string;
  readonly version: string;
  readonly tone: number;
}

interface WhatsNewSheetProps {
  readonly open: boolean;
  readonly entries: readonly WhatsNewEntry[];
  readonly role: NewsRole;
  /**
   * Changes the title and the badge, and puts a heading over each version.
   */
  readonly history: boolean;
  readonly onGo: (note: FollowedNote) => void;
  readonly onClose: () => void;
}

export function WhatsNewSheet({ open, entries, role, history, onGo, onClose }: WhatsNewSheetProps) {
  // The first entry names the version in the title, so the newest must come first.
  const newest = entries[0]?.version ?? '';
  // One list over all the versions, so numbers and tones run on from one to the next: after 3
  // items in the first version, the second starts at 3. Items are found in it by identity, not by
  // title.
  const allItems = entries.flatMap(({ items }) => items);
  return (
    <Modal
      open={open}
      title={history ? 'История обновлений' : `Что нового в версии ${newest}`}
      showTitle={false}
      onClose={onClose}
    >
      <div className="whats-new" data-testid="whats-new">
        <header className="whats-new__hero">
          <span className="whats-new__spark">
            <Icon name="zap" size={30} />
          </span>
          <h2>Что нового</h2>
          <Badge variant="accent">{history ? 'история обновлений' : `версия ${newest}`}</Badge>
        </header>
        <div className="whats-new__list">
          {entries.map(({ version, items }) => (
            <Fragment key={version}>
              {history && <h3 className="whats-new__version">версия {version}</h3>}
              {items.map((item) => (
                <Note
                  key={item.title}
                  item={item}
                  version={version}
                  role={role}
                  number={allItems.indexOf(item)}
                  onGo={onGo}
                />
              ))}
            </Fragment>
          ))}
        </div>
        <Button size="lg" data-testid="whats-new-ok" onClick={onClose}>
          Отлично
        </Button>
      </div>
    </Modal>
  );
}

interface NoteProps extends Pick<WhatsNewSheetProps, 'role' | 'onGo'> {
  readonly item: WhatsNewItem;
  readonly version: string;
  /** Counted over the whole list, from 0. */
  readonly number: number;
}

function Note({ item, version, role, number, onGo }: NoteProps) {
  // Kept by each note for itself: a reel that reports a failure disappears, while the words and
  // the other notes stay.
  const [reelBroken, setReelBroken] = useState(false);
  const { go, how } = item;
  // The tones repeat: item 7 gets 7 % 6 = 1, the same as item 1.
  const tone = number % TONE_COUNT;
  // Without a place to go the row is a plain block instead of a button, and only then may the
  // drawn steps appear.
  const follow = go === undefined ? undefined : () => onGo({ item, go, version, tone });
  // The shots are looked up under a key made from the version, the role and the title, so a
  // changed title needs a look at the shots too.
  const frames = reelFrames(item, WHATS_NEW_SHOTS[reelKey(version, role, item.title)]);
  const summary = (
    <>
      <NoteTile icon={item.icon} tone={tone} size={22} />
      <span className="whats-new-note__words">
        <b>{item.title}</b>
        <span className="small muted">{item.text}</span>
      </span>
    </>
  );

  // The animation delay grows by 70 ms a note: 120 for the first, 190 for the second. It stops at
  // 680 from the ninth on, so the end of a long history isn't held back.
  return (
    <div
      className="whats-new-note"
      data-testid="whats-new-note"
      style={{ animationDelay: `${120 + 70 * Math.min(number, 8)}ms` }}
    >
      {follow ? (
        <button type="button" className="whats-new-note__row" data-testid="whats-new-go" onClick={follow}>
          {summary}
          <Icon name="chevron" size={18} className="muted" />
        </button>
      ) : (
        <div className="whats-new-note__row">{summary}</div>
      )}
      {!follow && how && <HowItWorks steps={how} />}
      {frames && !reelBroken && (
        <ScreenshotReel steps={frames} onBroken={() => setReelBroken(true)}>
          {follow && (
            <Button variant="secondary" size="sm" data-testid="whats-new-reel-go" onClick={follow}>
              Показать на экране
            </Button>
          )}
        </ScreenshotReel>
      )}
    </div>
  );
}
