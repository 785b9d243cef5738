import type { RestSession } from '@/core/rest/restRequest';
import { callRpc } from '@/core/rest/restRequest';
import type { Row } from '@/core/rest/selectAll';
import { asRows } from '@/persistence/rows/columns';

/** A procedure that answers with no value has no rows. */
export async function procedureRows(name: string, session: RestSession, args: object = {}, query = ''): Promise<Row[]> {
  return asRows(await callRpc(name, args, session, query));
}
