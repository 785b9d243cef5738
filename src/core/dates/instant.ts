/** The present moment as ISO text. */
export function nowInstant(): string {
  return new Date().toISOString();
}
