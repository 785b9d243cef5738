/*
 * Reads from PostgreSQL's own system catalogs which tables, views and functions `public` holds,
 * and quotes names for use in SQL. The result is a snapshot: a later change of the schema shows
 * only after another read.
 */
import type { Queries } from '../database';

/** What the schema `public` offers. A name gets into SQL only after it has been found here. */
export interface Catalogue {
  readonly tables: ReadonlyMap<string, Table>;
  /**
   * A list and not a map by name, since overloaded functions share one.
   */
  readonly procedures: readonly Procedure[];
}

export interface Table {
  readonly name: string;
  readonly columns: readonly string[];
  /**
   * Columns of the primary key; empty for a view or a table without one.
   */
  readonly key: readonly string[];
}

export interface Procedure {
  readonly name: string;
  readonly parameters: readonly { readonly name: string; readonly type: string; readonly optional: boolean }[];
  readonly returns: 'nothing' | 'value' | 'list';
  /** The columns of its rows; none when it gives bare values. */
  readonly columns: readonly string[];
}

/**
 * Positive `attnum` leaves out system columns; dropped columns keep their entry in `pg_attribute`
 * and must be skipped too.
 */
const TABLES = `
  select c.relname::text as name,
    array(select attname::text from pg_attribute
          where attrelid = c.oid and attnum > 0 and not attisdropped order by attnum) as columns,
    array(select a.attname::text from pg_index i join pg_attribute a on a.attrelid = c.oid and a.attnum = any (i.indkey)
          where i.indrelid = c.oid and i.indisprimary) as key
  from pg_class c
  where c.relnamespace = 'public'::regnamespace and c.relkind in ('r', 'p', 'v')`;

/**
 * Defaults belong to the last inputs: with three inputs and one default, only place 3 is greater
 * than 3 - 1 and so optional. `proallargtypes` and `proargmodes` are null when all arguments are
 * plain inputs, hence the fallbacks to `proargtypes` and 'i'. Result columns come from output
 * arguments or from the attributes of a composite return type.
 */
const PROCEDURES = `
  select p.proname::text as name,
    (select coalesce(json_agg(json_build_object(
              'name', name, 'type', format_type(type, null), 'optional', place > p.pronargs - p.pronargdefaults)), '[]')
     from (select a.name, a.type, row_number() over (order by a.n) as place
           from unnest(p.proargnames, coalesce(p.proallargtypes, p.proargtypes::oid[]), p.proargmodes)
                with ordinality a (name, type, mode, n)
           where coalesce(a.mode, 'i') in ('i', 'b')) inputs) as parameters,
    case when p.prorettype = 'void'::regtype then 'nothing' when p.proretset then 'list' else 'value' end as returns,
    array(select a.name from unnest(p.proargnames, p.proargmodes) a (name, mode) where a.mode in ('o', 'b', 't')
          union all
          select attname::text from pg_attribute where attrelid = t.typrelid and attnum > 0 and not attisdropped) as columns
  from pg_proc p join pg_type t on t.oid = p.prorettype
  where p.pronamespace = 'public'::regnamespace and p.prokind = 'f' and p.prorettype <> 'trigger'::regtype`;

export async function readCatalogue(db: Queries): Promise<Catalogue> {
  const tables = await db.query<Table>(TABLES);
  const procedures = await db.query<Procedure>(PROCEDURES);
  return { tables: new Map(tables.rows.map((table) => [table.name, table])), procedures: procedures.rows };
}

export function quoted(name: string): string {
  // A quote inside the name is doubled, so it cannot end the identifier: `a"b` becomes `"a""b"`.
  return `"${name.replaceAll('"', '""')}"`;
}
