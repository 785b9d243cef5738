/** Asks the service worker, where there is one, to fetch the code and the pictures of every screen into its cache. */
export function keepBuildOffline(): void {
  void navigator.serviceWorker?.ready.then(async ({ active }) => {
    await document.fonts.ready;
    // Of the many fonts only those in use, which on a first visit were loaded before the worker could see them.
    const loaded = performance.getEntriesByType('resource').map(({ name }) => new URL(name).pathname);
    active?.postMessage({ type: 'keep-build', fonts: loaded.filter((path) => /^\/assets\/.+\.woff2$/.test(path)) });
  });
}
