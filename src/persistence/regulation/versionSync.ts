/** The coach's side of the rules' history: a save adds a version for every client whose rules have changed. */
import { nowInstant } from '@/core/dates/instant';
import { sameValue } from '@/core/fields';
import { toDbId } from '@/core/ids/dbIds';
import { textOrNull } from '@/core/narrow';
import type { RestSession } from '@/core/rest/restRequest';
import { insertRowsIgnoreDuplicates, patchByColumn, upsertRows } from '@/core/rest/writeRows';
import {
  type PolicySnapshot,
  type PolicySource,
  type PolicyVersion,
  planRegulationVersions,
  policySnapshots,
} from '@/model/regulation/policyVersions';
import { memoized } from '@/model/slices/memoized';
import { selectCoachRows } from '@/persistence/coach/tableReads';
import { CONSENTS_TABLE, fromVersionRows, VERSIONS_TABLE } from './versionRows';

const STARTED_AT = 'regulation_versions_started_at';

/** Every save asks, and many have changed none of the four. */
const snapshotsOf = memoized(
  (
    clients: PolicySource['clients'],
    regulation: PolicySource['regulation'],
    clientPolicyOverrides: PolicySource['clientPolicyOverrides'],
    activeContracts: PolicySource['activeContracts'],
  ) => policySnapshots({ clients, regulation, clientPolicyOverrides, activeContracts }),
);

export function createRegulationVersionSync(auth: { readonly current: RestSession }, coachId: string) {
  let synced: ReadonlyMap<string, PolicySnapshot> | null = null;

  return async function syncClientRegulationVersions(source: PolicySource): Promise<void> {
    const snapshots = snapshotsOf(
      source.clients,
      source.regulation,
      source.clientPolicyOverrides,
      source.activeContracts,
    );
    if (snapshots === synced) return;
    // The others are left alone: another device may have given them newer rules than this one knows.
    const changed = new Map([...snapshots].filter(([id, snapshot]) => !sameValue(synced?.get(id), snapshot)));
    if (synced === null || changed.size > 0) await writeRegulationVersions(changed, coachId, auth.current);
    synced = snapshots;
  };
}

async function writeRegulationVersions(
  snapshots: ReadonlyMap<string, PolicySnapshot>,
  coachId: string,
  session: RestSession,
): Promise<void> {
  const { startedAt, versions } = await loadRegulationVersionState(coachId, session);
  const backfill = startedAt === null;
  const plan = planRegulationVersions(snapshots, versions, backfill);
  const key = ({ clientId, version }: PolicyVersion) => ({ coach_id: coachId, client_id: toDbId(clientId), version });

  if (backfill) {
    // Before the versions: a client who opens his application in between would be asked to accept them.
    // First versions that are there already are those of a start that broke off.
    const accepted = [...versions.filter(({ version }) => version === 1), ...plan.filter((entry) => entry.autoConsent)];
    const consentRows = accepted.map((entry) => ({ ...key(entry), source: 'auto' }));
    await insertRowsIgnoreDuplicates(CONSENTS_TABLE, consentRows, session);
  }
  const versionRows = plan.map((entry) => ({ ...key(entry), effective_policy: entry.snapshot }));
  await upsertRows(VERSIONS_TABLE, versionRows, session);
  if (backfill) await patchByColumn('trainer_regulation', 'coach_id', coachId, { [STARTED_AT]: nowInstant() }, session);
}

async function loadRegulationVersionState(coachId: string, session: RestSession) {
  const [[regulation], rows] = await Promise.all([
    selectCoachRows('trainer_regulation', coachId, `select=${STARTED_AT}`, session),
    selectCoachRows(VERSIONS_TABLE, coachId, '', session),
  ]);
  const oldestFirst = fromVersionRows(rows).reverse();
  const latest = new Map(oldestFirst.map((version) => [version.clientId, version]));
  return { startedAt: textOrNull(regulation?.[STARTED_AT]), versions: [...latest.values()] };
}
