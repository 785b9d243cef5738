import { isRefusal } from '@/core/rest/restErrors';

/** A refusal is no fault of the connection, and trying again would not help. */
export function refusalText(refused: string, usual: string): (error: unknown) => string {
  return (error) => (isRefusal(error) ? refused : usual);
}
