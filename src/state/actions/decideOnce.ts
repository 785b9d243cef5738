import type { BookingRequest } from '@/model/records/schedule';

/** An accepted request is also confirmed without the coach, at the start: only one of the two calls may run. */
export async function decideOnce(
  inFlight: Set<string>,
  requests: readonly BookingRequest[],
  call: () => Promise<void> | undefined,
): Promise<boolean> {
  const accepted = requests.filter(({ status }) => status === 'accepted').map(({ id }) => id);
  if (requests.length === 0 || accepted.some((id) => inFlight.has(id))) return false;
  for (const id of accepted) inFlight.add(id);
  try {
    await call();
    return true;
  } catch (error) {
    for (const id of accepted) inFlight.delete(id);
    throw error;
  }
}
