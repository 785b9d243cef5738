/** Base and path with exactly one slash between them; without a base, the bare path. */
export function joinApiUrl(base: string, path: string): string {
  const origin = base.trim().replace(/\/+$/, '');
  return origin ? `${origin}/${path.replace(/^\/+/, '')}` : path;
}
