/** `npm run shots` photographs the seeded application: the reels of the what's-new notes, and the README's screens. */
import { takeReadmeShots } from '../shots/readmeShots';
import { takeReelShots } from '../shots/reelShots';
import { withStudio } from '../shots/studio';

console.log('Building and seeding the application…');
await withStudio(async (studio) => {
  console.log(`${await takeReelShots(studio)} pictures are in public/whats-new.`);
  console.log(`${await takeReadmeShots(studio)} pictures are in docs/screenshots.`);
});
