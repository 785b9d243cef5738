/*
 * Asks four procedures at once for the coach's name, contacts, description and birthday, and turns
 * the raw answers into the coach fields that `loadClientBundle` spreads into the bundle.
 */
import { textOrNull } from '@/core/narrow';
import { callRpc, type RestSession } from '@/core/rest/restRequest';
import type { ClientBundle } from '@/model/client-app/clientBundle';
import { normalizeAbout } from '@/model/profile/about';
import { parseCoachBirthday } from '@/model/profile/coachBirthday';
import { parseContacts } from '@/model/profile/contacts';
import { procedureRows } from './procedureRows';

/** What a client may know of his coach. */
type MyCoach = Pick<ClientBundle, 'coachName' | 'coachContact' | 'coachAbout' | 'coachBirthday'>;

export async function loadMyCoach(session: RestSession): Promise<MyCoach> {
  // Only the first row of each list is used; an empty list hands `undefined` to its parser. If one
  // call fails, none of the four fields is returned.
  const [name, [contact], [about], [birthday]] = await Promise.all([
    callRpc('my_coach_name', {}, session),
    procedureRows('my_coach_contact', session),
    procedureRows('my_coach_about', session),
    procedureRows('my_coach_birthday', session),
  ]);
  return {
    coachName: textOrNull(name),
    coachContact: parseContacts(contact),
    coachAbout: normalizeAbout(about),
    coachBirthday: parseCoachBirthday(birthday),
  };
}
