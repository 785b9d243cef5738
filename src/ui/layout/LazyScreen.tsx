/*
 * Shows a screen once its code has loaded, and until then a page with the screen's title above
 * placeholders or a failure notice. `useLazyPart` supplies the state: a loaded value goes to
 * `children`, and after a failure `reload` becomes the action of the retry button.
 */
import type { ReactNode } from 'react';
import { type LazyPart, useLazyPart } from '@/core/loading/lazyPart';
import { EmptyState } from './EmptyState';
import { Page, PageHeader } from './Page';
import { SkeletonBlock } from './SkeletonBlock';

const PLACEHOLDER_ROWS = [1, 2, 3, 4, 5];

interface LazyScreenProps<Module> {
  readonly part: LazyPart<Module>;
  readonly title: string;
  /**
   * The skeleton blocks are hidden from screen readers, so this text is all that the status region
   * tells them.
   */
  readonly loadingText?: string | undefined;
  readonly children: (module: Module) => ReactNode;
}

/** A screen whose code may still be on its way. When it doesn't come, the rest of the shell keeps working. */
export function LazyScreen<Module>({ part, title, loadingText = 'Загрузка…', children }: LazyScreenProps<Module>) {
  const { value, failed, reload } = useLazyPart(part);
  // From here on `children` draws everything, so it must bring its own page frame and header.
  if (value) return children(value);
  return (
    <Page>
      <PageHeader title={title} />
      {failed ? (
        <div role="alert" data-testid="screen-load-error">
          <EmptyState
            icon="warning"
            title="Раздел не загрузился"
            description="Проверьте связь и попробуйте ещё раз."
            actionLabel="Повторить"
            onAction={reload}
          />
        </div>
      ) : (
        <div className="stack" role="status">
          <span className="visually-hidden">{loadingText}</span>
          {PLACEHOLDER_ROWS.map((row) => (
            <SkeletonBlock key={row} height={64} radius="var(--radius-lg)" />
          ))}
        </div>
      )}
    </Page>
  );
}
