/** The order, the visibility and the backgrounds of a home screen's blocks: a choice made on this device. */
import { isRecord, listOf } from '@/core/narrow';
import type { KeyValueStorage } from '@/core/storage/keyValueStorage';
import { readJson } from '@/core/storage/storedValues';
import { isValidBlockBackground } from './blockBackground';

export interface HomeBlock<Id extends string = string> {
  readonly id: Id;
  readonly label: string;
  readonly alwaysShown?: boolean;
}

export interface HomeLayoutScheme<Id extends string = string> {
  /** In their default order. */
  readonly blocks: readonly HomeBlock<Id>[];
  readonly storageKey: string;
}

export interface HomeLayout {
  /** Every id of the scheme, once. */
  readonly order: readonly string[];
  readonly hidden: readonly string[];
  readonly bg: Readonly<Record<string, string>>;
}

export function defaultHomeLayout(scheme: HomeLayoutScheme): HomeLayout {
  return { order: scheme.blocks.map(({ id }) => id), hidden: [], bg: {} };
}

export function isDefaultHomeLayout({ order, hidden, bg }: HomeLayout, scheme: HomeLayoutScheme): boolean {
  return hidden.length === 0 && Object.keys(bg).length === 0 && scheme.blocks.every(({ id }, i) => order[i] === id);
}

export function loadHomeLayout(storage: KeyValueStorage, scheme: HomeLayoutScheme): HomeLayout {
  const stored = readJson(storage, scheme.storageKey, isRecord) ?? {};
  const ids = defaultHomeLayout(scheme).order;
  const idsAmong = (list: unknown) => [...new Set(listOf(list))].flatMap((item) => ids.filter((id) => id === item));

  // A block that is new to the scheme lands beside its neighbour there, and the person's own order stays.
  const order = idsAmong(stored['order']);
  for (const [index, id] of ids.entries()) {
    if (!order.includes(id)) order.splice(order.indexOf(ids[index - 1] ?? '') + 1, 0, id);
  }

  const bg: Record<string, string> = {};
  for (const [id, value] of Object.entries(isRecord(stored['bg']) ? stored['bg'] : {})) {
    if (ids.includes(id) && isValidBlockBackground(value)) bg[id] = value;
  }
  return { order, hidden: idsAmong(stored['hidden']), bg };
}

/** A full storage is the caller's to report. */
export function saveHomeLayout(storage: KeyValueStorage, layout: HomeLayout, scheme: HomeLayoutScheme): void {
  if (isDefaultHomeLayout(layout, scheme)) storage.removeItem(scheme.storageKey);
  else storage.setItem(scheme.storageKey, JSON.stringify(layout));
}
