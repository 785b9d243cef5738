/** What the screenshots and the journey of the tours share: the way from the home screen to a note's place. */
import type { Locator, Page } from 'playwright-core';
import { spotSelector } from '@/help/whatsNew/tour/tourSteps';
import type { NewsRole, WhatsNewItem } from '@/help/whatsNew/whatsNewItem';
import { WHATS_NEW_NOTES } from '@/help/whatsNew/whatsNewNotes';
import { whatsNewHistory } from '@/help/whatsNew/whatsNewRules';
import { tap } from '../../e2e/support/screen';

export interface PlacedNote {
  readonly version: string;
  /** In its role's list of that version. */
  readonly position: number;
  readonly item: WhatsNewItem;
}

export function notesWithPlace(role: NewsRole): PlacedNote[] {
  return whatsNewHistory(role, WHATS_NEW_NOTES)
    .flatMap(({ version, items }) => items.map((item, position) => ({ version, position, item })))
    .filter(({ item }) => item.go !== undefined);
}

/** From the home screen. Leaves the note's tour open. */
export async function followNote(page: Page, title: string): Promise<void> {
  await tap(page, 'whats-new-btn');
  await page
    .getByTestId('whats-new-go')
    .filter({ has: page.getByText(title, { exact: true }) })
    .click();
  await page.getByTestId('whats-new').waitFor({ state: 'detached' });
}

/** The element that the tour would ring. */
export function spotOn(page: Page, spot: string): Locator {
  return page.locator(spotSelector(spot)).filter({ visible: true }).first();
}
