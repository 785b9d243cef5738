import type { AppState } from '@/model/records/appState';
import { createChance } from '../document/chance';
import { createScene } from '../document/scene';
import { type CoachOptions, generateCoach } from '../generateCoach';
import { type Seeding, seedDatabase } from '../seedDatabase';
import { completeSize } from '../sizes';
import { storeOperator, storePartner } from './colleagues';
import { storeFriendRequests, withFriends } from './friends';
import { storeJoinRequest } from './joinRequest';
import { storePhotos } from './photos';
import { withPollAnswers } from './pollAnswers';
import { withPlaceRewards, withSoldProgram } from './rewardsAndSales';
import { storeAgreements, withSharedHour } from './sharedHour';
import { withWorkLeftToday } from './workLeftToday';

/** Not that of the history, so that the ids drawn here meet none of its own. */
const CHANCE_SEED = 101;

/**
 * The generated coach with all that a person who looks around should find: rewards, friends, a sold program, a shared
 * hour and a request for another, photos, a work partner, an operator, and work still to do today. Tests and the bench
 * take the plain history instead.
 */
export async function seedShowcase(
  db: Parameters<typeof seedDatabase>[0],
  filesFolder: string,
  options: CoachOptions & Required<Pick<CoachOptions, 'time'>>,
): Promise<Seeding & { readonly state: AppState }> {
  const generated = generateCoach(options);
  const chance = createChance(CHANCE_SEED, options.idSeed ?? 0);
  const scene = createScene(options.today, options.time, completeSize(options), chance);
  const state = [withWorkLeftToday, withPlaceRewards, withFriends, withSoldProgram, withSharedHour].reduce(
    (before, add) => add(scene, before),
    generated.state,
  );
  const showcase = { ...generated, state, clientSide: withPollAnswers(scene, generated) };

  const seeding = await seedDatabase(db, showcase, async (tx, coachId) => {
    await storeAgreements(tx, coachId, state);
    await storePhotos(tx, filesFolder, coachId, showcase);
    await storeJoinRequest(tx, coachId, scene, showcase);
    return [
      ...(await storeFriendRequests(tx, coachId, state)),
      await storePartner(tx, coachId, options),
      await storeOperator(tx),
    ];
  });
  return { ...seeding, state };
}
