import type { TestUser } from '../../backend/local/testBackend';
import type { Row } from '../../backend/local/testRequests';

/** Stores rows as this user, through the row rules. The mappers of `persistence/rows` make them from records. */
export async function storeRows(user: TestUser, table: string, rows: readonly Row[]): Promise<void> {
  for (const row of rows) {
    const answer = await user.rest('POST', table, row);
    if (answer.status !== 201) throw new Error(`${table}: ${answer.text}`);
  }
}
