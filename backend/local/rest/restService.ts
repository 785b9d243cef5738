/*
 * Answers a call by turning it into one SQL statement, running that as the caller and letting the
 * statement shape the reply. The publishable key and the caller are checked first, so nobody
 * without them learns which tables exist. The statement is built before the database is asked, and
 * refusals raised while building it go straight to the server.
 */
import type { Backend } from '../backend';
import { asCaller, callerOf, hasPublishableKey } from '../caller';
import { isDatabaseError } from '../database';
import type { Call } from '../http/call';
import type { Service } from '../http/reply';
import { type Catalogue, readCatalogue } from './catalogue';
import { databaseRefusal, restRefusal } from './errors';
import { procedureStatement } from './procedures';
import type { Statement, StatementResult } from './statement';
import { tableStatement } from './tables';

/** `/rest/v1/`: the tables and procedures of the schema `public`. */
export async function createRestService(backend: Backend): Promise<Service> {
  // Read once: tables and procedures created later stay unknown until the service is created
  // again.
  const catalogue = await readCatalogue(backend.db);
  // Values arrive as text, and PostgreSQL alone says what they mean: the driver must not convert them.
  const serializers = Object.fromEntries(Object.keys(backend.db.serializers).map((type) => [type, String]));
  return {
    async answer(call) {
      if (!hasPublishableKey(backend, call)) throw restRefusal(401, 'PGRST301', 'Invalid API key');
      const caller = callerOf(backend, call);
      if (!caller) throw restRefusal(401, 'PGRST301', 'JWT expired or invalid');
      const statement = await statementOf(call, catalogue);
      try {
        const { rows } = await asCaller(backend, caller, call, (tx) =>
          tx.query<StatementResult>(statement.sql, [...statement.values], { serializers }),
        );
        // A write that returns nothing yields no row, and its reply then gets an empty result.
        return statement.reply(rows[0] ?? {});
      } catch (error) {
        throw isDatabaseError(error) ? databaseRefusal(error, caller) : error;
      }
    },
    failure: () => restRefusal(500, 'XX000', 'Internal error').reply,
  };
}

function statementOf(call: Call, catalogue: Catalogue): Promise<Statement> {
  // `/rpc/add` asks for the procedure `add`, `/things` for the table `things`.
  if (call.path.startsWith('/rpc/')) return procedureStatement(call, call.path.slice('/rpc/'.length), catalogue);
  const table = catalogue.tables.get(call.path.slice(1));
  if (!table) throw restRefusal(404, 'PGRST205', `Could not find the table public.${call.path.slice(1)}`);
  return tableStatement(call, table);
}
