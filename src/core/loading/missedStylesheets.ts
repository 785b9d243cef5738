/**
 * The bundler asks for a part's stylesheet only once a page. After a failure the second attempt would bring the code
 * alone, and the screen would be drawn without its styles.
 */
const missed = new Set<HTMLLinkElement>();

/** Asks again for the stylesheets that have failed since the first call, and notes those that fail from now on. */
export async function loadMissedStylesheets(): Promise<void> {
  document.head.addEventListener('error', noteMissed, true);
  await Promise.all([...missed].map(loadAgain));
}

function noteMissed({ target }: Event): void {
  if (target instanceof HTMLLinkElement && target.rel === 'stylesheet') missed.add(target);
}

function loadAgain(failed: HTMLLinkElement): Promise<unknown> {
  missed.delete(failed);
  const { rel, href, crossOrigin } = failed;
  // One that fails again is noted again. It may be another part's, so it fails nobody here.
  return new Promise((done) => {
    const link = Object.assign(document.createElement('link'), { rel, href, crossOrigin, onload: done, onerror: done });
    failed.replaceWith(link);
  });
}
