/**
 * Gives a bar the text of the last heading that has gone under its lower edge, for its stylesheet to write: a second
 * copy in the page would be read out and found twice.
 */
export function showPassedHeading(bar: HTMLElement, headings: Iterable<Element>, lowerEdge: number): void {
  const passed = [...headings].findLast((heading) => heading.getBoundingClientRect().bottom <= lowerEdge);
  const text = passed?.textContent;
  if (text) bar.dataset['heading'] = text;
  else delete bar.dataset['heading'];
}
