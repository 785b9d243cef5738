/*
 * Fills a data folder with showcase data of a chosen size and prints the logins that come with it.
 * The options are settled first, so a wrong size name stops the command before the folder is
 * opened. From then on the folder is held until the seeding ends or fails.
 */
import { randomInt } from 'node:crypto';
import { parseArgs } from 'node:util';
import { todayLocalDate } from '@/core/dates/localDate';
import { toLocalTimeString } from '@/core/dates/timeOfDay';
import { openDataFolder } from '../../backend/local/dataFolder';
import { seedShowcase } from '../seed/showcase/seedShowcase';
import { completeSize, FULL_SIZE, SMALL_SIZE, USUAL_SIZE } from '../seed/sizes';
import { dataFolderPath } from '../serve';

const SIZES = new Map([
  ['small', SMALL_SIZE],
  ['usual', USUAL_SIZE],
  ['full', FULL_SIZE],
]);

const text = { type: 'string' } as const;
const { values } = parseArgs({ options: { size: text, clients: text, sessions: text, sets: text, data: text } });
const named = SIZES.get(values.size ?? 'usual');
if (!named) throw new Error(`--size is one of: ${[...SIZES.keys()].join(', ')}.`);

// A number that is given takes the ones after it along.
const count = (given: string | undefined) => (given === undefined ? undefined : Number(given));
const clients = count(values.clients);
/**
 * Without --sessions the named size's sessions per client are kept. If a size had 10 clients and
 * 200 sessions, --clients 3 would give 3 * 200 / 10 = 60.
 */
const sessions = count(values.sessions) ?? Math.round(((clients ?? named.clients) * named.sessions) / named.clients);
/**
 * Starts from the sessions just worked out, so --clients alone scales the sets too, while --sets
 * alone leaves clients and sessions as named.
 */
const sets = count(values.sets) ?? Math.round((sessions * named.sets) / named.sessions);
const size = completeSize({ clients: clients ?? named.clients, sessions, sets });

const data = await openDataFolder(dataFolderPath(values.data));
try {
  console.log(`Seeding ${size.clients} clients, ${size.sessions} sessions, ${size.sets} sets…`);
  // New ids every time: a browser that remembers the last seeded coach must not take this one's rows for his.
  const now = { today: todayLocalDate(), time: toLocalTimeString(new Date()), idSeed: randomInt(2 ** 31) };
  const { state, logins, replacedEarlier } = await seedShowcase(data.db, data.filesFolder, { ...now, ...size });

  const stored = state.workoutSets.length;
  // Fewer sets than asked for is no failure: the command says so and goes on.
  if (stored < size.sets) console.log(`The held sessions have room for ${stored} sets only.`);
  if (replacedEarlier) console.log('The coach and the clients of the last seeding were replaced.');
  console.log('');
  for (const { role, name, email, password, about = '' } of logins) {
    console.log(`  ${role.padEnd(8)}${name.padEnd(22)}${email.padEnd(24)}${password}  ${about}`.trimEnd());
  }
  console.log(`\nThe passwords are shown only now. Next: npm start${values.data ? ` -- --data ${values.data}` : ''}`);
} finally {
  // Runs after a failed seeding as well, so the folder is not left open.
  await data.close();
}
