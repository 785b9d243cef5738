/*
 * Joins the session ref with the ids of client and coach; being a hook, it has to be called during
 * render.
 */
import { useAuthSessionRef } from '@/core/auth/authContext';
import type { LinkedBundle } from '@/model/client-app/clientBundle';
import type { Buyer } from '@/persistence/client/myPurchases';

/** Who pays or buys, and from whom. */
export function useBuyer({ client, coachUserId }: LinkedBundle): Buyer {
  return { auth: useAuthSessionRef(), clientId: client.id, coachId: coachUserId };
}
