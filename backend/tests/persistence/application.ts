/** The application's own code, pointed at a real backend, and a connection that can be made to fail. */
import { afterAll, afterEach, beforeAll, vi } from 'vitest';
import type { AuthSessionRef } from '@/core/auth/authSession';
import { pointAtBackend } from '@/core/config/backendSettings';
import { fromDbId } from '@/core/ids/dbIds';
import { FetchTimeoutError } from '@/core/rest/transport';
import { startTestBackend, type TestBackend, type TestBackendOptions, type TestUser } from '../../local/testBackend';
import type { Row } from '../../local/testRequests';
import { coachWithClient } from '../support/people';

export const AT = '2026-03-01T09:00:00+00:00';

export function setUpApplication(options?: TestBackendOptions) {
  let backend: TestBackend;
  beforeAll(async () => {
    backend = await startTestBackend(options);
    pointAtBackend(backend);
  });
  afterAll(() => backend.close());
  afterEach(() => void vi.unstubAllGlobals());

  return {
    backend: () => backend,
    /** The paths of the files below the folder of this user. */
    async filesOf(owner: Pick<TestUser, 'id'>): Promise<string[]> {
      const query = 'select name from storage.objects where starts_with(name, $1) order by name';
      return (await backend.sql<{ name: string }>(query, [owner.id])).map(({ name }) => name);
    },
    async people(card: Row = {}) {
      const [coach, client] = await coachWithClient(backend, card);
      return { coach, client, clientId: fromDbId('c', client.card.client_id) };
    },
  };
}

export function authOf(user: TestUser): AuthSessionRef {
  return { current: { ...user, userId: user.id } };
}

export type Fault = (send: () => Promise<Response>) => Promise<Response>;

/** The next requests that match ("POST /rest/v1/notes?…") meet these faults, one each; all others go through. */
export function disturb(request: RegExp, ...faults: Fault[]): void {
  const fetchBefore = fetch;
  vi.stubGlobal('fetch', (url: string, init: RequestInit) => {
    const send = () => fetchBefore(url, init);
    const fault = request.test(`${init.method ?? 'GET'} ${url}`) ? faults.shift() : undefined;
    return fault ? fault(send) : send();
  });
}

export const neverSent: Fault = () => Promise.reject(new FetchTimeoutError());
export const answerLost: Fault = (send) => send().then(() => neverSent(send));

/** Somebody else is quicker. */
export function overtakenBy(other: () => Promise<unknown>): Fault {
  return (send) => other().then(send);
}
