/** Asks the service worker, where there is one, to fetch the code of every screen into its cache. */
export function keepBuildOffline(): void {
  void navigator.serviceWorker?.ready.then(({ active }) => active?.postMessage('keep-build'));
}
