/** The client's side of the rules' history. */
import { toDbId } from '@/core/ids/dbIds';
import { eqFilter } from '@/core/rest/filters';
import type { RestSession } from '@/core/rest/restRequest';
import { insertRows } from '@/core/rest/writeRows';
import type { PolicySnapshot } from '@/model/regulation/policyVersions';
import { selectCoachRows } from '@/persistence/coach/tableReads';
import { asNumber } from '@/persistence/rows/columns';
import { CONSENTS_TABLE, fromVersionRows, VERSIONS_TABLE } from './versionRows';

interface ClientRegulationStatus {
  readonly version: number | null;
  readonly snapshot: PolicySnapshot | null;
  readonly consentedVersions: readonly number[];
  /** The rules that he accepted last: of a ward's own and his payer's, those that hold now. */
  readonly consentedSnapshot: PolicySnapshot | null;
}

/**
 * Reads the client's versions and consents side by side and matches them by number. Without
 * versions, the version and both snapshots are null.
 */
export async function loadClientRegulationStatus(
  coachId: string,
  clientId: string,
  session: RestSession,
): Promise<ClientRegulationStatus> {
  const his = (table: string) => selectCoachRows(table, coachId, eqFilter('client_id', toDbId(clientId)), session);
  const [versions, consents] = await Promise.all([his(VERSIONS_TABLE).then(fromVersionRows), his(CONSENTS_TABLE)]);
  const consentedVersions = consents.map((row) => asNumber(row['version']));
  const [latest] = versions;
  const accepted = versions.filter(({ version }) => consentedVersions.includes(version));
  // The accepted versions still run from the highest down, so the first match is the newest. If
  // version 4 is of his own package, 3 is not, 2 is, and he has accepted 2 and 3, the result is 2.
  // Only when no accepted version has the same owner as the latest does the highest accepted one
  // count.
  const ofSameOwner = accepted.find(({ snapshot }) => snapshot.ofOwnPackage === latest?.snapshot.ofOwnPackage);
  return {
    version: latest?.version ?? null,
    snapshot: latest?.snapshot ?? null,
    consentedVersions,
    consentedSnapshot: (ofSameOwner ?? accepted[0])?.snapshot ?? null,
  };
}

/** A version that he has accepted before is answered with a conflict. */
export function recordClientConsent(
  coachId: string,
  clientId: string,
  version: number,
  session: RestSession,
): Promise<void> {
  // The source sets this consent apart from the 'auto' ones that the coach's side writes when the
  // history starts.
  const row = { coach_id: coachId, client_id: toDbId(clientId), version, source: 'client' };
  return insertRows(CONSENTS_TABLE, [row], session);
}
