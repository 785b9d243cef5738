/*
 * Connects two coaches through server procedures and keeps a copy of the partner's schedule, name
 * and chosen view in the browser's storage, under keys of the user. Calls go through `ask` or
 * `tell`, which turn failures into `PartnerLinkError`. A successful `schedule` call writes the
 * copy, which a later failed call or `lastKnownSchedule` reads. `status` writes the name, and
 * clears both name and schedule when there is no active link.
 */
import { DAY_MS } from '@/core/dates/localDate';
import { isOneOf, isRecord, isText, textOrNull } from '@/core/narrow';
import { RestRequestError } from '@/core/rest/restErrors';
import { callRpc, callRpcVoid, type RestSession } from '@/core/rest/restRequest';
import type { Row } from '@/core/rest/selectAll';
import { createBrowserStorage, type KeyValueStorage } from '@/core/storage/keyValueStorage';
import { userScopedKey } from '@/core/storage/scopedKeys';
import { readJson, readText, removeStorageKey, storeJson, storeText } from '@/core/storage/storedValues';
import { PartnerLinkError } from '@/model/partner/partnerErrors';
import {
  PARTNER_ITEM_KINDS,
  type PartnerHours,
  type PartnerLink,
  type PartnerSchedule,
  type PartnerScheduleItem,
  type PartnerViewMode,
} from '@/model/records/partner';
import type { LocalDate } from '@/model/records/values';
import { asNumber, asRows, asText, choiceIfAny, numberOrNull } from '@/persistence/rows/columns';

const SCHEDULE_KEY = 'kestrova:partner-schedule:v1';
const NAME_KEY = 'kestrova:partner-name:v1';
const VIEW_KEY = 'kestrova:partner-view:v1';

/** The last answer, for the gym without reception. */
interface KeptSchedule extends Omit<PartnerSchedule, 'fromCache'> {
  /**
   * The range that was asked for, not the dates of the first and last items: a stretch without
   * items inside it is known to be free.
   */
  readonly from: LocalDate;
  readonly to: LocalDate;
}

/** Every call to the server fails with a `PartnerLinkError`. */
export interface PartnerApi {
  myCode(): Promise<string>;
  status(): Promise<PartnerLink | null>;
  invite(code: string): Promise<void>;
  respond(linkId: string, accept: boolean): Promise<void>;
  /** Ends an active link, or withdraws an invitation. */
  end(linkId: string): Promise<void>;
  setShowNames(show: boolean): Promise<void>;
  schedule(from: LocalDate, to: LocalDate): Promise<PartnerSchedule>;
  hours(): Promise<readonly PartnerHours[]>;
  /** The schedule as this device has heard it within the last day, for who can't wait. */
  lastKnownSchedule(): readonly PartnerScheduleItem[];
  /** The partner's name when `status` last answered; null without an active link. */
  lastKnownName(): string | null;
  viewMode(): PartnerViewMode;
  setViewMode(mode: PartnerViewMode): void;
}

export function createPartnerApi(
  auth: { readonly current: RestSession },
  userId: string,
  storage: KeyValueStorage = createBrowserStorage(),
): PartnerApi {
  const scheduleKey = userScopedKey(SCHEDULE_KEY, userId);
  const nameKey = userScopedKey(NAME_KEY, userId);
  const viewKey = userScopedKey(VIEW_KEY, userId);
  // `auth.current` is read at each call, so a renewed session is used. `ask` gives the answer
  // back, `tell` is for procedures without one.
  const ask = (procedure: string, args = {}) => withPartnerErrorHint(callRpc(procedure, args, auth.current));
  const tell = (procedure: string, args: object) => withPartnerErrorHint(callRpcVoid(procedure, args, auth.current));

  async function askRows(procedure: string, args = {}): Promise<Row[]> {
    const answer = await ask(procedure, args);
    // The log-in page of a gym's Wi-Fi must not read as "the partner is free all month".
    if (!Array.isArray(answer)) throw new PartnerLinkError(null);
    return asRows(answer);
  }

  return {
    async myCode() {
      const code = asText(await ask('partner_my_code'));
      // An empty code counts as a failure, so that the coach is not shown a blank one to pass on.
      if (!code) throw new PartnerLinkError(null);
      return code;
    },
    async status() {
      // An empty list means no link and gives null. A failed call throws here, before anything is
      // removed, so being offline doesn't cost the kept copies.
      const [row] = await askRows('partner_status');
      const link = row ? fromLinkRow(row) : null;
      // A link that is still pending clears the copies too, just like no link at all. The chosen
      // view stays.
      if (link?.status === 'active') {
        storeText(storage, nameKey, link.partnerName);
      } else {
        // The copy, with the names of his clients, goes with the partner: it must not pass for that of the next one.
        removeStorageKey(storage, scheduleKey);
        removeStorageKey(storage, nameKey);
      }
      return link;
    },
    invite: (code) => tell('partner_invite', { p_code: code }),
    respond: (linkId, accept) => tell('partner_respond', { p_id: linkId, p_accept: accept }),
    end: (linkId) => tell('partner_end', { p_id: linkId }),
    setShowNames: (show) => tell('partner_set_show_names', { p_show: show }),
    async schedule(from, to) {
      try {
        const items = (await askRows('partner_schedule', { p_from: from, p_to: to })).map(fromItemRow);
        const savedAt = new Date().toISOString();
        // There is one copy for a user: each new answer replaces it, whatever range it covers.
        storeJson(storage, scheduleKey, { from, to, items, savedAt } satisfies KeptSchedule);
        return { items, savedAt, fromCache: false };
      } catch (error) {
        // Any failure above leads here, also an answer that is not a list.
        const kept = readJson(storage, scheduleKey, isKeptSchedule);
        // The copy must cover the whole range asked for, else the error goes on to the caller. A
        // copy of 1 to 31 May serves 10 to 16 May, but not 28 May to 3 June. The comparison needs
        // dates whose text order is their order in time.
        if (!kept || kept.from > from || kept.to < to) throw error;
        // All kept items come back, also those outside the range asked for, and of any age:
        // `savedAt` and `fromCache` let the caller say how old they are.
        return { items: kept.items, savedAt: kept.savedAt, fromCache: true };
      }
    },
    hours: async () => (await askRows('partner_hours')).map(fromHoursRow),
    lastKnownSchedule() {
      const kept = readJson(storage, scheduleKey, isKeptSchedule);
      // Here age does count, unlike in the fallback of `schedule`. A `savedAt` that is no date
      // gives NaN, the comparison is then false, and the list is empty.
      const isFresh = kept !== null && Date.now() - Date.parse(kept.savedAt) < DAY_MS;
      return isFresh ? kept.items : [];
    },
    lastKnownName: () => readText(storage, nameKey),
    // Anything but 'we', also nothing stored yet, reads as 'me'.
    viewMode: () => (readText(storage, viewKey) === 'we' ? 'we' : 'me'),
    setViewMode: (mode) => void storeText(storage, viewKey, mode),
  };
}

function withPartnerErrorHint<T>(call: Promise<T>): Promise<T> {
  return call.catch((error: unknown) => {
    // The hint from the database tells which refusal it was. An empty hint, or an error of another
    // kind such as a lost connection, becomes null.
    throw new PartnerLinkError((error instanceof RestRequestError && error.pgHint) || null);
  });
}

/**
 * Doubtful values fall to the weaker side: a status other than 'active' is pending, and names
 * count as shown only for a plain `true`.
 */
function fromLinkRow(row: Row): PartnerLink {
  return {
    id: asText(row['id']),
    status: row['status'] === 'active' ? 'active' : 'pending',
    direction: row['direction'] === 'incoming' ? 'incoming' : 'outgoing',
    partnerId: asText(row['partner_id']),
    partnerName: asText(row['partner_name']),
    since: asText(row['since']),
    expiresAt: textOrNull(row['expires_at']),
    myShowsNames: row['my_shows_names'] === true,
    partnerShowsNames: row['partner_shows_names'] === true,
  };
}

/**
 * An unknown kind still takes up its time, as an 'event'.
 */
function fromItemRow(row: Row): PartnerScheduleItem {
  return {
    kind: choiceIfAny(PARTNER_ITEM_KINDS, row['kind']) ?? 'event',
    date: asText(row['item_date']),
    time: textOrNull(row['start_time']),
    durationMin: numberOrNull(row['duration_min']),
    clientName: textOrNull(row['client_name']),
    title: textOrNull(row['title']),
    shared: row['shared'] === true,
  };
}

function fromHoursRow(row: Row): PartnerHours {
  return { weekday: asNumber(row['weekday']), startTime: asText(row['start_time']), endTime: asText(row['end_time']) };
}

/**
 * Stored text may have any shape, so it is checked before use. Of an item, the kind and date are
 * tested, and one bad item rejects the whole copy; an empty list passes.
 */
function isKeptSchedule(value: unknown): value is KeptSchedule {
  if (!isRecord(value)) return false;
  const { from, to, savedAt, items } = value;
  return (
    [from, to, savedAt].every(isText) &&
    Array.isArray(items) &&
    items.every((item) => isRecord(item) && isOneOf(PARTNER_ITEM_KINDS, item['kind']) && isText(item['date']))
  );
}
