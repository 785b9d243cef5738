import { createHash, randomUUID } from 'node:crypto';
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { cp, mkdir, readdir, rename, rm, stat } from 'node:fs/promises';
import { join } from 'node:path';
import { todayLocalDate } from '@/core/dates/localDate';
import { HOUR_MS } from '@/core/dates/timeOfDay';
import { hashPassword } from '../../backend/local/auth/passwords';
import { openDatabase } from '../../backend/local/database';
import { type DataFolder, openDataFolder } from '../../backend/local/dataFolder';
import { preparedImage } from '../../backend/local/preparedImage';
import { readSchemaFiles } from '../../backend/local/schemaFiles';
import type { TestBackend } from '../../backend/local/testBackend';
import { ROOT } from '../packageProgram';
import { type CoachOptions, type GeneratedCoach, generateCoach } from './generateCoach';
import { COACH_ADDRESS, clientAddress, seedDatabase } from './seedDatabase';
import type { SeededCoach } from './seedTestBackend';
import { cardsWithLogin } from './storeCoach';

const IMAGES = join(ROOT, '.cache', 'seed-images');
const SOURCES = ['tools/seed', 'src/persistence/rows', 'backend/schema'];

export interface CachedSeed {
  /** To be given to `startTestBackend` or `setUpJourneys`. */
  readonly openData: (folder: string) => Promise<DataFolder>;
  /** Gives the seeded people new passwords and signs them in. */
  signIn(backend: TestBackend): Promise<SeededCoach>;
}

/** A backend that starts with a coach in it, of the full size unless told otherwise. Filled once a day, then copied. */
export function cachedSeed(options: Partial<CoachOptions> = {}): CachedSeed {
  let made: GeneratedCoach | undefined;
  function generated(): GeneratedCoach {
    made ??= generateCoach({ today: todayLocalDate(), ...options });
    return made;
  }

  return {
    async openData(folder) {
      const database = join(folder, 'database');
      if (!existsSync(database)) await cp(await imageOf(generated()), database, { recursive: true });
      return openDataFolder(folder);
    },
    async signIn(backend) {
      async function enter(email: string) {
        const password = randomUUID();
        const hash = await hashPassword(password);
        await backend.sql('update auth.users set encrypted_password = $2 where email = $1', [email, hash]);
        return backend.signIn(email, password);
      }
      const clients = cardsWithLogin(generated()).map(async (card, at) => ({
        ...(await enter(clientAddress(at))),
        card,
      }));
      return { ...generated(), clients: await Promise.all(clients), coach: await enter(COACH_ADDRESS) };
    },
  };
}

async function imageOf(generated: GeneratedCoach): Promise<string> {
  const image = join(IMAGES, imageName(generated));
  if (existsSync(image)) return image;

  await mkdir(IMAGES, { recursive: true });
  await dropOldImages();
  const draft = join(IMAGES, `draft-${randomUUID()}`);
  try {
    await cp(await preparedImage(readSchemaFiles()), draft, { recursive: true });
    const db = await openDatabase(draft);
    await seedDatabase(db, generated).finally(() => db.close());
    await rename(draft, image).catch((error: unknown) => {
      // Another process was quicker, and made the same.
      if (!existsSync(image)) throw error;
    });
  } finally {
    await rm(draft, { recursive: true, force: true });
  }
  return image;
}

/** Of everything that decides the rows. The long slices follow from the rest and the sources, so their length will do. */
function imageName({ state }: GeneratedCoach): string {
  const hash = createHash('sha256').update(readFileSync(join(ROOT, 'node_modules/@electric-sql/pglite/package.json')));
  for (const folder of SOURCES) {
    const names = readdirSync(join(ROOT, folder), { recursive: true, encoding: 'utf8' });
    for (const name of names.filter((it) => /(?<!\.test)\.(ts|sql)$/.test(it)).sort()) {
      hash.update(readFileSync(join(ROOT, folder, name)));
    }
  }
  const lengths = { workoutSets: state.workoutSets.length, exerciseExecutions: state.exerciseExecutions.length };
  return hash
    .update(JSON.stringify({ ...state, ...lengths }))
    .digest('hex')
    .slice(0, 16);
}

/** Each takes a few hundred megabytes. Recent ones stay: another process may be copying from one. */
async function dropOldImages(): Promise<void> {
  for (const name of await readdir(IMAGES)) {
    const image = join(IMAGES, name);
    const madeAt = existsSync(image) ? (await stat(image)).mtimeMs : Date.now();
    if (madeAt < Date.now() - HOUR_MS / 4) await rm(image, { recursive: true, force: true });
  }
}
