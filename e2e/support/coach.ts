import type { Page } from 'playwright-core';
import { PD_CONSENT_VERSION } from '@/core/auth/authEndpoints';
import { BOOT_ANSWERS_KEY, type BootAnswers } from '@/core/auth/bootAnswers';
import { userScopedKey } from '@/core/storage/scopedKeys';
import type { TestBackend, TestUser } from '../../backend/local/testBackend';
import type { Journeys } from './journeys';
import type { Visit } from './visit';

/** A coach of whom no gate has anything left to ask. */
export async function settledCoach(backend: TestBackend, name = 'Алексей Корнев'): Promise<TestUser> {
  const coach = await backend.signUp('coach');
  await backend.sql(
    `update coaches set display_name = $2, first_name = split_part($2, ' ', 1), last_name = split_part($2, ' ', 2),
       gender = 'male', birth_year = 1990, birth_month = 3, birth_day = 5, migration_status = 'started_fresh'
     where id = $1`,
    [coach.id, name],
  );
  return coach;
}

/** A device on which this coach has been before; for `blankPage`, when routes or a clock must be set first. */
export function returningVisit(user: NonNullable<Visit['user']>, visit: Visit = {}): Visit {
  const answers: BootAnswers = {
    pdConsent: PD_CONSENT_VERSION,
    coachRole: true,
    coachProfileFilled: true,
    migrationDone: true,
  };
  const remembered = { [userScopedKey(BOOT_ANSWERS_KEY, user.id)]: JSON.stringify(answers) };
  return { ...visit, user, storage: { ...remembered, ...visit.storage } };
}

/** Opens the application for a coach who has passed all gates: a new one, or `visit.user` (see `settledCoach`). */
export async function openAsCoach(app: Journeys, visit: Visit = {}): Promise<Page> {
  const page = await app.open(returningVisit(visit.user ?? (await settledCoach(app.backend)), visit));
  await page.getByTestId('coach-shell').waitFor();
  return page;
}

/** Waits for the save that follows a load. It shows no mark, because the coach has changed nothing. */
export async function firstSave(page: Page): Promise<void> {
  await page.locator('.save-plaque[data-has-saved="true"]').waitFor({ state: 'attached' });
}
