import { createHash } from 'node:crypto';
import { readdirSync, readFileSync } from 'node:fs';
import { join, sep } from 'node:path';
import { fileURLToPath } from 'node:url';

export interface SchemaFile {
  /** The path below the schema folder, with forward slashes. */
  readonly name: string;
  readonly sql: string;
}

const SCHEMA_FOLDER = fileURLToPath(new URL('../schema', import.meta.url));

/** Every SQL file of the schema, in the order in which they run: that of their paths. */
export function readSchemaFiles(): readonly SchemaFile[] {
  return readdirSync(SCHEMA_FOLDER, { recursive: true, encoding: 'utf8' })
    .filter((path) => path.endsWith('.sql'))
    .map((path) => path.replaceAll(sep, '/'))
    .sort()
    .map((name) => ({ name, sql: readFileSync(join(SCHEMA_FOLDER, name), 'utf8') }));
}

export function schemaHash(files: readonly SchemaFile[]): string {
  return createHash('sha256').update(JSON.stringify(files)).digest('hex').slice(0, 16);
}
