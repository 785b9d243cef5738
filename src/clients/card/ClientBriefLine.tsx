/*
 * Shows one line with the matter to raise at a given session, marked with its priority. It reads
 * the needed parts of the store, builds the client's attention queue and lets
 * `clientBriefForSession` derive the brief from it.
 */
import { useMemo } from 'react';
import { PriorityMark } from '@/clients/signals/PriorityMark';
import { useMinute } from '@/core/dates/useClock';
import { clientAttentionQueue } from '@/model/attention/attentionQueue';
import { BRIEF_SLICES, clientBriefForSession } from '@/model/attention/coachBrief';
import { ATTENTION_SLICES } from '@/model/attention/signal';
import type { Client } from '@/model/records/client';
import { useAppSlices } from '@/state/store/storeHooks';
import './ClientFigures.css';

/**
 * Built once outside the component, so each render passes the same array to `useAppSlices`.
 */
const SLICES = [...ATTENTION_SLICES, ...BRIEF_SLICES];

/** What to bring up at the client's next session. */
export function ClientBriefLine({ client, sessionId }: { readonly client: Client; readonly sessionId: string }) {
  const books = useAppSlices(SLICES);
  const now = useMinute();
  // The queue depends on the time, so it is worked out again as the minute changes, but not on
  // other renders with the same data.
  const brief = useMemo(
    () => clientBriefForSession(client.id, sessionId, books, clientAttentionQueue(client, books, now)),
    [client, sessionId, books, now],
  );
  if (!brief) return null;
  return (
    <p className="client-brief" data-testid="client-brief">
      <PriorityMark priority={brief.priority} />
      <span>
        <b>{brief.title}</b> — {brief.detail}
      </span>
    </p>
  );
}
