/*
 * Shows a dialog in which the blocks of a home screen are reordered, hidden and painted, with each
 * change handed to the parent at once. The layout belongs to the parent: every control builds a
 * new one through `edit`, and the rows are drawn again from what comes back as `layout`. Only the
 * open picker and the last error are kept here. Moves also need to know which blocks can't be seen
 * and which aren't listed, and both sets are worked out on every render.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import { Button } from '@/ui/controls/Button';
import { IconButton } from '@/ui/controls/IconButton';
import { Modal } from '@/ui/dialogs/Modal';
import { Icon } from '@/ui/icons/Icon';
import { BlockBackgroundPicker } from './BlockBackgroundPicker';
import { blockBackgroundCss } from './blockBackground';
import {
  defaultHomeLayout,
  type HomeBlock,
  type HomeLayout,
  type HomeLayoutScheme,
  isDefaultHomeLayout,
} from './homeLayout';
import { moveLayoutBlock, setBlockBackground, toggleBlockHidden } from './layoutEdits';
import './HomeLayoutEditor.css';

interface HomeLayoutEditorProps {
  readonly open: boolean;
  readonly scheme: HomeLayoutScheme;
  readonly layout: HomeLayout;
  /** The blocks that this home screen can draw. */
  readonly offered: ReadonlySet<string>;
  /**
   * Measured once, when the dialog is opened, so it doesn't follow blocks that fill up or are
   * shown again while the dialog is open.
   */
  readonly emptyNow: ReadonlySet<string>;
  /** Answers with the reason when the layout was not taken. */
  readonly onChange: (layout: HomeLayout) => string | null;
  readonly onClose: () => void;
}

export function HomeLayoutEditor({
  open,
  scheme,
  layout,
  offered,
  emptyNow,
  onChange,
  onClose,
}: HomeLayoutEditorProps) {
  // The id of the block whose picker is open. One id for the whole list means that opening a
  // second picker closes the first.
  const [painting, setPainting] = useState<string | null>(null);
  const [error, setError] = useState<string | null>(null);

  // A photo takes a while to read, and what was changed meanwhile must stay.
  const newest = useRef(layout);
  // The ref is brought up to date after each commit. A photo's callback made several renders ago
  // reads the same ref, so its background is added to the present layout and not to the one it
  // started from.
  useLayoutEffect(() => {
    newest.current = layout;
  }, [layout]);
  // The answer goes straight into the error: null after a change that was taken wipes an older
  // message, and a refusal leaves the layout as it was.
  const edit = (change: (layout: HomeLayout) => HomeLayout) => setError(onChange(change(newest.current)));

  // Rows follow the person's order, while labels come from the scheme. An id that isn't offered
  // gives no row, so the numbers on screen run without gaps.
  const rows = layout.order.flatMap((id) => scheme.blocks.filter((block) => block.id === id && offered.has(id)));
  // With the order a, b, c, d, where b is hidden and c empty, one press down on a skips both and
  // gives b, c, d, a.
  const passOver = new Set([...layout.hidden, ...emptyNow]);
  // These stay in the stored order though they have no row. With b fixed in a, b, c, d, moving a
  // down swaps it with c and gives c, b, a, d.
  const fixed = new Set(layout.order.filter((id) => !offered.has(id)));

  // Goes through `edit` like any other change, so a failed save is reported the same way. It
  // ignores the present layout and is offered only while that differs from the default.
  const reset = (
    <Button
      variant="ghost"
      size="sm"
      data-testid="dashboard-layout-reset"
      onClick={() => edit(() => defaultHomeLayout(scheme))}
    >
      Сбросить
    </Button>
  );
  return (
    <Modal
      open={open}
      title="Настроить главную"
      headerStartAction={!isDefaultHomeLayout(layout, scheme) && reset}
      onClose={() => {
        // The parent keeps this component mounted and only turns `open` off, so without these two
        // resets the next opening would show the old picker and the old error.
        setPainting(null);
        setError(null);
        onClose();
      }}
    >
      <p className="small muted">Порядок, видимость и фон блоков. Сохраняется на этом телефоне.</p>
      <ol className="layout-editor" data-testid="dashboard-layout-editor">
        {rows.map((block, index) => {
          const { id } = block;
          return (
            <li key={id} data-testid={`dle-row-${id}`}>
              <BlockControls
                block={block}
                number={index + 1}
                last={index === rows.length - 1}
                hidden={layout.hidden.includes(id)}
                empty={emptyNow.has(id)}
                background={layout.bg[id]}
                painting={painting === id}
                onMove={(direction) => edit((now) => moveLayoutBlock(now, id, direction, passOver, fixed))}
                onToggleHidden={() => edit((now) => toggleBlockHidden(now, id))}
                onTogglePainting={() => setPainting(painting === id ? null : id)}
              />
              {painting === id && (
                <BlockBackgroundPicker
                  blockId={id}
                  value={layout.bg[id]}
                  onPick={(value) => edit((now) => setBlockBackground(now, id, value))}
                  onFailure={setError}
                />
              )}
            </li>
          );
        })}
      </ol>
      {error && (
        <p className="layout-editor__error error-text" role="alert" data-testid="dle-error">
          {error}
        </p>
      )}
    </Modal>
  );
}

interface BlockControlsProps {
  readonly block: HomeBlock;
  readonly number: number;
  readonly last: boolean;
  readonly hidden: boolean;
  readonly empty: boolean;
  readonly background: string | undefined;
  readonly painting: boolean;
  readonly onMove: (direction: -1 | 1) => void;
  readonly onToggleHidden: () => void;
  readonly onTogglePainting: () => void;
}

/**
 * The first and last rows can't move outwards, and a block that is always shown can't be switched.
 * The note about an empty block is left out for a hidden one, which isn't on the screen anyway.
 */
function BlockControls({ block: { id, label, alwaysShown }, number, hidden, background, ...row }: BlockControlsProps) {
  // Names what a press will do, while `aria-pressed` on the same button tells the present state.
  const visibility = hidden ? 'Показывать' : 'Не показывать';
  return (
    <fieldset className="layout-editor__row" aria-label={label}>
      <span className="layout-editor__number">{number}</span>
      <span className="layout-editor__label">{hidden ? <s className="muted">{label}</s> : label}</span>
      <IconButton aria-label="Выше" data-testid={`dle-up-${id}`} disabled={number === 1} onClick={() => row.onMove(-1)}>
        <Icon name="arrowUp" size={20} />
      </IconButton>
      <IconButton aria-label="Ниже" data-testid={`dle-down-${id}`} disabled={row.last} onClick={() => row.onMove(1)}>
        <Icon name="arrowDown" size={20} />
      </IconButton>
      <IconButton
        aria-label={alwaysShown ? 'Показывается всегда' : visibility}
        aria-pressed={!hidden}
        data-testid={`dle-visible-${id}`}
        disabled={alwaysShown}
        onClick={row.onToggleHidden}
      >
        <Icon name={hidden ? 'eyeOff' : 'eye'} size={20} />
      </IconButton>
      <IconButton
        aria-label="Фон блока"
        aria-expanded={row.painting}
        data-testid={`dle-bg-${id}`}
        onClick={row.onTogglePainting}
      >
        {background ? (
          <span className="layout-editor__paint" style={{ background: blockBackgroundCss(background) }} />
        ) : (
          <Icon name="appearance" size={20} />
        )}
      </IconButton>
      {row.empty && !hidden && (
        <small className="layout-editor__empty" data-testid={`dle-empty-${id}`}>
          Сегодня пусто — на главной не виден
        </small>
      )}
    </fieldset>
  );
}
