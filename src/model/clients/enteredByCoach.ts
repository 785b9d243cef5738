import type { Client } from '@/model/records/client';

/** Of what a client may enter about himself, the part that stands on his card because his coach has entered it. */
export function enteredByCoach({ phone, gender, birthDate, ownEntries: own = {} }: Client) {
  return {
    phone: phone === own.phone ? '' : phone,
    gender: gender === own.gender ? undefined : gender,
    birthDate: birthDate === own.birthDate ? undefined : birthDate,
  };
}
