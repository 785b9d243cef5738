import type { WhatsNewItem } from '@/help/whatsNew/whatsNewItem';

/** The test ids that a note points at, in the order in which they are met. */
export function tourSpots({ show, spot }: WhatsNewItem): readonly string[] {
  return show?.map((step) => ('tap' in step ? step.tap : step.look)) ?? spot ?? [];
}

export function spotSelector(spot: string): string {
  return spot.endsWith('*') ? `[data-testid^="${spot.slice(0, -1)}"]` : `[data-testid="${spot}"]`;
}

/** Step -1: none of the note's spots is on the screen. */
export function tourTipText(item: WhatsNewItem, step: number): string {
  if (step < 0) return item.where ?? item.text;
  if (item.show) return item.show[step]?.say ?? item.text;
  if (step < tourSpots(item).length - 1) return 'Нажмите на подсвеченное — новое на следующем экране.';
  return item.hint ?? item.text;
}
