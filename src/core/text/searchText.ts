/** The form in which names are compared in a search: case doesn't matter, nor do the dots of «ё». */
export function normalizeSearchText(text: string): string {
  return text.toLowerCase().replaceAll('ё', 'е');
}
