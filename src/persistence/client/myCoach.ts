import { textOrNull } from '@/core/narrow';
import { callRpc, type RestSession } from '@/core/rest/restRequest';
import { type About, normalizeAbout } from '@/model/profile/about';
import { type Contacts, parseContacts } from '@/model/profile/contacts';
import { procedureRows } from './procedureRows';

/** What a client may know of his coach. */
export interface MyCoach {
  readonly coachName: string | null;
  readonly coachContact: Contacts;
  readonly coachAbout: About;
}

export async function loadMyCoach(session: RestSession): Promise<MyCoach> {
  const [name, [contact], [about]] = await Promise.all([
    callRpc('my_coach_name', {}, session),
    procedureRows('my_coach_contact', session),
    procedureRows('my_coach_about', session),
  ]);
  return { coachName: textOrNull(name), coachContact: parseContacts(contact), coachAbout: normalizeAbout(about) };
}
