import { useRef, useState } from 'react';
import type { ChangeLogEntry } from '@/model/records/changeLog';
import { CHANGE_LOG_PAGE_SIZE } from './changeLog';

interface Pages<Entry> {
  /** Null until the first page has arrived. */
  readonly entries: readonly Entry[] | null;
  readonly status: 'idle' | 'loading' | 'error';
  readonly hasMore: boolean;
}

export interface ChangeLogPages<Entry> extends Pages<Entry> {
  /** The first page, the next one, or again the one that failed. Never fails. */
  loadMore(): Promise<void>;
}

/** Asks nothing by itself. The pages belong to one journal: give the component a `key` that names it. */
export function useChangeLogPages<Entry extends ChangeLogEntry>(
  loadPage: (beforeId: string | null) => Promise<readonly Entry[]>,
  pageSize = CHANGE_LOG_PAGE_SIZE,
): ChangeLogPages<Entry> {
  const [pages, setPages] = useState<Pages<Entry>>({ entries: null, status: 'idle', hasMore: false });
  const lastRequest = useRef(0);

  async function loadMore(): Promise<void> {
    const request = ++lastRequest.current;
    const shown = pages.entries ?? [];
    setPages({ ...pages, status: 'loading' });
    const next = await loadPage(shown.at(-1)?.id ?? null).then(
      (page): Pages<Entry> => ({ entries: [...shown, ...page], status: 'idle', hasMore: page.length >= pageSize }),
      (): Pages<Entry> => ({ ...pages, status: 'error' }),
    );
    if (request === lastRequest.current) setPages(next);
  }

  return { ...pages, loadMore };
}
