/** A coach with a document on the server, his devices, and what he does on them. */

import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect } from 'vitest';
import { pointAtBackend } from '@/core/config/backendSettings';
import { createId } from '@/core/ids/createId';
import { normalizeAppState } from '@/model/document/normalizeAppState';
import type { AppState } from '@/model/records/appState';
import type { Note } from '@/model/records/note';
import { aNote as sampleNote } from '@/model/testing/samples';
import type { TestBackendOptions, TestUser } from '../../backend/local/testBackend';
import { newDevice } from '../../backend/tests/sync/devices';
import { AT, contentOf, household, joined, withSets } from '../../backend/tests/sync/everySlice';
import { returningVisit, settledCoach } from '../support/coach';
import { setUpJourneys } from '../support/journeys';
import { type Line, openLine, skipRetryPauses } from '../support/line';
import { allSaved, documentOf, loadWorkbench } from '../support/workbench';
import { copyForm, type Form, setDatabaseQuota } from './deviceStorage';

export interface Device {
  readonly page: Page;
  readonly line: Line;
}

/** Enough sets for the document to outgrow the snapshot. */
const SETS_OF_A_LARGE_DOCUMENT = 400;

export function setUpSaving(options?: TestBackendOptions) {
  const app = setUpJourneys(options);
  const lines: Line[] = [];
  beforeAll(() => pointAtBackend(app.backend));
  afterAll(() => {
    for (const line of lines) line.close();
  });

  async function coachWith(state: AppState): Promise<TestUser> {
    const coach = await settledCoach(app.backend);
    await newDevice(coach).open().save(state);
    return coach;
  }

  /** With nothing loaded yet, and nobody signed in unless it is a coach's. */
  async function blankDevice(coach?: TestUser): Promise<Device> {
    const line = await openLine();
    lines.push(line);
    // Without a graphics card, drawing would take most of these journeys' time.
    const context = { proxy: line.proxy, reducedMotion: 'reduce', deviceScaleFactor: 1 } as const;
    const page = await app.blankPage(coach ? returningVisit(coach, { context }) : { context });
    await skipRetryPauses(page);
    await setDatabaseQuota(page, app.backend.url);
    return { page, line };
  }

  async function deviceOf(coach: TestUser): Promise<Device> {
    const device = await blankDevice(coach);
    const page = await loadWorkbench(device.page);
    if (!(await trySaving(page))) {
      // On a busy machine the answer may come too late for the application. No other failure gets a second try.
      expect(await page.evaluate(() => workbench.store.saveError.get()?.httpStatus)).toBeUndefined();
      await saveNow(page);
    }
    return device;
  }

  /** Read by a data store that has never been used. */
  async function onServer(coach: TestUser): Promise<AppState> {
    return normalizeAppState(await newDevice(coach).open().load());
  }

  return {
    app,
    coachWith,
    blankDevice,
    deviceOf,
    onServer,

    /** Everything is saved, and the device holds its copy in that form. */
    async atWork(form: Form, state = joined(household()(1))) {
      const coach = await coachWith(sizedFor(form, state));
      const device = await deviceOf(coach);
      await expect.poll(() => copyForm(device.page)).toBe(form);
      return { coach, ...device, start: await documentOf(device.page) };
    },

    /** Waits for the page to save by itself. Gives what both then hold. */
    async agreed(coach: TestUser, page: Page): Promise<AppState> {
      await allSaved(page);
      // The token of his sign-up may have run out by now.
      const stored = await onServer(await app.backend.signIn(coach.email, coach.password));
      expect(comparable(stored), 'the server against the device').toEqual(comparable(await documentOf(page)));
      return stored;
    },
  };
}

/** The server spells an instant in its own way. */
export function comparable(state: AppState): unknown {
  const instant = /\d{4}-\d\d-\d\dT[\d:.]+(Z|\+00:00)/g;
  return JSON.parse(JSON.stringify(contentOf(state)).replace(instant, (text) => new Date(text).toISOString()));
}

export function sizedFor(form: Form, state: AppState): AppState {
  return form === 'pieces' ? withSets(state, SETS_OF_A_LARGE_DOCUMENT) : state;
}

/** As the button "Повторить" does. Tells whether the save succeeded. */
export async function trySaving(page: Page): Promise<boolean> {
  // A slow load shows the offline copy first.
  await page.waitForFunction(() => workbench.store.saveStatus.get().offlineAt === null);
  return page.evaluate(() => {
    const { saveStatus, isSettled } = workbench.store;
    saveStatus.get().retry();
    return new Promise<boolean>((resolve) => {
      const stop = saveStatus.subscribe(async () => {
        // A change that was waiting starts its save in the same turn in which the last one fails.
        await Promise.resolve();
        const { status } = saveStatus.get();
        // A load behind the page's back still tells of the last save.
        if (status === 'saving' || (status === 'saved' && !isSettled())) return;
        stop();
        resolve(status === 'saved');
      });
    });
  });
}

export async function saveNow(page: Page): Promise<void> {
  const saved = await trySaving(page);
  expect(saved || (await page.evaluate(() => workbench.store.saveError.get())), 'the save').toBe(true);
}

/** One change that makes the document this one. */
export function editInto(page: Page, state: AppState): Promise<void> {
  return page.evaluate((text) => workbench.actions.importState(JSON.parse(text)), JSON.stringify(state));
}

export function aNote(text: string): Note {
  return sampleNote({ id: createId('n'), text, createdAt: AT });
}

export function writeNote(page: Page, text: string): Promise<void> {
  return page.evaluate((note) => workbench.actions.addNote(note), aNote(text));
}

/** Without the task that every household has. */
export function noteTexts({ notes }: AppState): string[] {
  return notes.flatMap(({ kind, text }) => (kind === 'note' ? text : [])).sort();
}

/** The shell has a plaque for narrow screens and one for wide ones. */
export function shown(page: Page, testId: string) {
  return page.getByTestId(testId).filter({ visible: true });
}

/** Starts the page with the line down, and gives the document that it shows. */
export async function startOffline({ page, line }: Device): Promise<AppState> {
  line.cut();
  await shown(await loadWorkbench(page), 'offline-plaque').waitFor();
  return documentOf(page);
}

export async function signIn(page: Page, { email, password }: TestUser): Promise<void> {
  await page.getByTestId('auth-email').fill(email);
  await page.getByTestId('auth-password').fill(password);
  await page.getByTestId('auth-submit').click();
  await page.getByTestId('coach-shell').waitFor();
}
