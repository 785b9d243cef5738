import { afterAll, beforeAll, describe } from 'vitest';
import { startTestBackend, type TestBackend } from '../../local/testBackend';
import { type PostgresBackend, startPostgresBackend } from './postgresBackend';
import { POSTGRES_SKIPPED, POSTGRES_TITLE } from './postgresServer';

/** The same tests on the embedded database and on the oldest PostgreSQL that a hosted project may have. */
export function onBothEngines(tests: (backend: () => TestBackend) => void): void {
  describe('embedded database', () => tests(forThisSuite(startTestBackend)));
  onPostgres(tests);
}

export function onPostgres(tests: (backend: () => PostgresBackend) => void): void {
  describe.skipIf(POSTGRES_SKIPPED)(POSTGRES_TITLE, () => tests(forThisSuite(startPostgresBackend)));
}

function forThisSuite<T extends TestBackend>(start: () => Promise<T>): () => T {
  let backend: T;
  beforeAll(async () => {
    backend = await start();
  });
  afterAll(() => backend?.close());
  return () => backend;
}
