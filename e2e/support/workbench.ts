/** For what has no screen: the real application, with `workbench.store` and `workbench.actions` open to `page.evaluate`. */
import type { Page } from 'playwright-core';
import type { AppState } from '@/model/records/appState';
import { WORKBENCH_PATH } from './workbench/buildWorkbench';

/** In an empty tab, or in place of the page that is open. */
export async function loadWorkbench(page: Page): Promise<Page> {
  await page.goto(WORKBENCH_PATH);
  await page.getByTestId('coach-shell').waitFor();
  return page;
}

/** Until the server holds everything. */
export async function allSaved(page: Page): Promise<void> {
  await page.waitForFunction(() => workbench.store.saveStatus.get().isSettled(), null, { polling: 20 });
}

/** As text, which crosses to Node many times faster than objects do. */
export async function documentOf(page: Page): Promise<AppState> {
  return JSON.parse(await page.evaluate(() => JSON.stringify(workbench.store.getState())));
}
