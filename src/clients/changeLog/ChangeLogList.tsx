import type { ReactNode } from 'react';
import type { ChangeLogEntry } from '@/model/records/changeLog';
import type { ChangeLogPages } from '@/persistence/services/useChangeLogPages';
import { Button } from '@/ui/controls/Button';
import { ListRow } from '@/ui/controls/ListRow';
import { LoadFailure } from '@/ui/notices/LoadFailure';

interface ChangeLogListProps<Entry> {
  readonly pages: ChangeLogPages<Entry>;
  readonly texts: { readonly loading: string; readonly failed: string; readonly empty: string };
  /** Begins the test id of every part. */
  readonly testId: string;
  readonly children: (entry: Entry) => ReactNode;
}

/** The pages of a journal that have come, and the way to the next one. */
export function ChangeLogList<Entry extends ChangeLogEntry>({
  pages,
  texts,
  testId,
  children,
}: ChangeLogListProps<Entry>) {
  const { entries, status, hasMore, loadMore } = pages;
  return (
    <div className="stack stack--tight" data-testid={`${testId}-body`}>
      {entries && entries.length > 0 && (
        <div data-testid={`${testId}-list`}>
          {entries.map((entry) => (
            <ListRow key={entry.id} data-testid={`${testId}-item`}>
              {children(entry)}
            </ListRow>
          ))}
        </div>
      )}
      {status === 'loading' && (
        <p className="muted" role="status" data-testid={`${testId}-loading`}>
          {texts.loading}
        </p>
      )}
      {status === 'error' && (
        <LoadFailure testId={`${testId}-error`} onRetry={loadMore}>
          {texts.failed}
        </LoadFailure>
      )}
      {status === 'idle' && entries?.length === 0 && (
        <p className="muted" data-testid={`${testId}-empty`}>
          {texts.empty} Журнал ведётся с 25 сентября 2026 года.
        </p>
      )}
      {status === 'idle' && hasMore && (
        <Button variant="ghost" data-testid={`${testId}-more`} onClick={loadMore}>
          Показать ещё
        </Button>
      )}
    </div>
  );
}
