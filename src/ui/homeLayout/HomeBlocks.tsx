import { type ReactNode, useEffect, useRef, useState } from 'react';
import { lazyPart, preloadWhenIdle } from '@/core/loading/lazyPart';
import { createBrowserStorage } from '@/core/storage/keyValueStorage';
import { classNames } from '@/ui/classNames';
import { Button } from '@/ui/controls/Button';
import { Icon } from '@/ui/icons/Icon';
import { useToast } from '@/ui/notices/ToastProvider';
import { blockStyle, isLightBackground } from './blockBackground';
import { type HomeLayout, type HomeLayoutScheme, loadHomeLayout, saveHomeLayout } from './homeLayout';
import './HomeBlocks.css';

const editorPart = lazyPart(() => import('./HomeLayoutEditor'));

const STORAGE_FULL = 'Не хватило памяти телефона, чтобы сохранить фото. Выберите другое фото или цвет.';

interface HomeBlocksProps<Id extends string> {
  readonly scheme: HomeLayoutScheme<Id>;
  /** False or null: nothing to show right now. A block that is left out is not offered in the editor either. */
  readonly blocks: { readonly [Block in Id]?: ReactNode };
  /** Shown for now even if its owner has hidden it: he has asked for what is in it. */
  readonly summoned?: Id | undefined;
  readonly className?: string;
  /** Followed by a block's id. */
  readonly blockTestId: string;
  readonly buttonTestId: string;
  readonly buttonUsage?: string;
  /** Stands under the blocks, however they are arranged. */
  readonly children?: ReactNode;
}

/** A home screen's blocks as their owner has arranged them, and under them the way to arrange them. */
export function HomeBlocks<Id extends string>(props: HomeBlocksProps<Id>) {
  const { scheme } = props;
  const blocks = new Map<string, ReactNode>(Object.entries(props.blocks));
  const { showToast } = useToast();
  const [layout, setLayout] = useState(() => loadHomeLayout(createBrowserStorage(), scheme));
  const [editor, setEditor] = useState<{ readonly open: boolean; readonly emptyNow: ReadonlySet<string> }>();
  const column = useRef<HTMLDivElement>(null);
  const shown = layout.order.filter((id) => id === props.summoned || !layout.hidden.includes(id));

  useEffect(() => preloadWhenIdle(editorPart), []);

  function openEditor() {
    // Whether a block has anything to show is its own decision: only the page can tell.
    const emptyNow = new Set(
      shown.filter((id) => !column.current?.querySelector(`[data-block="${id}"] > :not(:empty)`)),
    );
    editorPart.load().then(
      () => setEditor({ open: true, emptyNow }),
      () => showToast('Не удалось открыть настройку. Проверьте связь и попробуйте ещё раз.', 'error'),
    );
  }

  function change(next: HomeLayout): string | null {
    try {
      saveHomeLayout(createBrowserStorage(), next, scheme);
    } catch {
      return STORAGE_FULL;
    }
    setLayout(next);
    return null;
  }

  const Editor = editorPart.arrived()?.HomeLayoutEditor;
  return (
    <>
      <div ref={column} className={classNames('home-blocks', props.className)}>
        {shown.map((id) => {
          const content = blocks.get(id);
          const background = layout.bg[id];
          if (!content) return null;
          return (
            <div
              key={id}
              className="home-block"
              style={background ? blockStyle(background) : undefined}
              data-block={id}
              data-paint={background && (isLightBackground(background) ? 'light' : 'dark')}
              data-testid={props.blockTestId + id}
            >
              {content}
            </div>
          );
        })}
      </div>
      {props.children}
      <Button
        variant="ghost"
        size="sm"
        className="home-blocks__arrange"
        data-testid={props.buttonTestId}
        data-usage={props.buttonUsage}
        onClick={openEditor}
      >
        <Icon name="appearance" size={18} />
        Настроить главную
      </Button>
      {Editor && editor && (
        <Editor
          {...editor}
          scheme={scheme}
          layout={layout}
          offered={new Set(blocks.keys())}
          onChange={change}
          onClose={() => setEditor({ ...editor, open: false })}
        />
      )}
    </>
  );
}
