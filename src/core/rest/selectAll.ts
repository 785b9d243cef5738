import { isRecord } from '@/core/narrow';
import { joinQuery, splitLongLists } from './filters';
import { type RestSession, restRequest } from './restRequest';
import { TABLE_PRIMARY_KEYS } from './tableKeys';
import { readTextReporting } from './transport';

/** A row as the backend gives it: snake_case columns, nothing checked yet. */
export type Row = Readonly<Record<string, unknown>>;

/**
 * Every row that the query selects, however the server cuts its answers.
 * A query with a long `in.(…)` list is read group by group; its order then holds within each group.
 */
export async function selectAll(table: string, query: string, session: RestSession): Promise<Row[]> {
  const limit = query.match(/(?:^|&)limit=(\d*)/)?.[1];
  const rows: Row[] = [];
  for (const group of splitLongLists(query)) {
    const found =
      limit === undefined
        ? await readAllPages(`${table}?${withPrimaryKeyOrder(table, group)}`, session)
        : await readPage(await restRequest(`${table}?${group}`, session), session);
    for (const row of found) rows.push(row);
  }
  return limit ? rows.slice(0, Number(limit)) : rows;
}

/** Without a complete order a row could stand on two pages, or on none. */
function withPrimaryKeyOrder(table: string, query: string): string {
  const order = query.split('&').find((parameter) => parameter.startsWith('order='));
  const items = order?.slice('order='.length).split(',') ?? [];
  const ordered = items.map((item) => item.split('.')[0]);
  const missing = (TABLE_PRIMARY_KEYS[table] ?? ['id']).filter((column) => !ordered.includes(column));
  const complete = `order=${[...items, ...missing.map((column) => `${column}.asc`)].join()}`;
  if (!order) return joinQuery(query, complete);
  return joinQuery(...query.split('&').map((parameter) => (parameter === order ? complete : parameter)));
}

async function readAllPages(path: string, session: RestSession): Promise<Row[]> {
  const first = await restRequest(path, session, { headers: { Prefer: 'count=exact' } });
  const total = Number(first.headers.get('Content-Range')?.match(/\/(\d+)$/)?.[1] ?? 0);
  let page = await readPage(first, session);
  const pages = [page];
  for (let offset = page.length; page.length > 0 && offset < total; offset += page.length) {
    page = await readPage(await restRequest(`${path}&offset=${offset}`, session), session);
    pages.push(page);
  }
  return pages.flat();
}

/** An answer that is no list (the log-in page of a gym's Wi-Fi) must fail, not read as "the coach has no data". */
async function readPage(response: Response, { onProgress }: RestSession): Promise<Row[]> {
  const text = await readTextReporting(response, onProgress);
  const page: unknown = text.trimStart().startsWith('[') ? JSON.parse(text) : text;
  if (page === '') return [];
  if (!Array.isArray(page)) throw new TypeError('Сервер вернул неожиданный ответ');
  return page.filter(isRecord);
}
