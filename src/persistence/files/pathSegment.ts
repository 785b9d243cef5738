/** An id as one folder or file name. An empty one, or one with a slash, would lead into somebody else's folder. */
export function pathSegment(id: string, refusals: { readonly empty: string; readonly withSlash: string }): string {
  const segment = id.trim();
  if (segment === '') throw new Error(refusals.empty);
  if (segment.includes('/')) throw new Error(refusals.withSlash);
  return segment;
}
