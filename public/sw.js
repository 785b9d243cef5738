// Lets the shell open without a network. It caches files, never data, and runs exactly as it is stored.
// The one danger is a phone stuck on an old version: so the start page always comes from the network when there is
// one, and only built files, whose names change with their content, come from the cache first.

/** Raise the number when what is cached no longer fits the rules below: activation then deletes the older caches. */
const CACHE = 'kestrova-shell-v2';
const MAX_ASSETS = 60;
/** What opens without a network. */
const START_PAGE = '/';
/**
 * Only on a device that has once kept every screen: a new start page waits here and takes the kept one's place when all
 * that it needs is kept as well. Until then the old build opens, whole.
 */
const NEWEST_PAGE = '/newest-page';
/** The page that a window shows, under the window's id: its files stay for as long as it is open. */
const OPEN_PAGES = '/open-pages/';
/** Every page of this site has it, and no log-in page of a Wi-Fi. */
const OWN_ICON = 'href="/favicon.svg"';
/** A line may neither answer nor refuse. The application need not wait for it: all of it is on the device. */
const PATIENCE_MS = 3000;
const HEADERS_LIMIT_MS = 15000;
const BODY_LIMIT_MS = 60000;
/** So many at a time leave room for the coach's own requests. */
const FETCHES_AHEAD = 3;

const STRATEGIES = {
  'network-first': networkFirst,
  'cache-first': cacheFirst,
  'stale-while-revalidate': staleWhileRevalidate,
};

self.addEventListener('install', (event) => {
  // A page that is there has its files. The next start brings a new one.
  const storePage = caches.open(CACHE).then(storeFirstPage);
  event.waitUntil(storePage.catch(ignore).then(() => self.skipWaiting()));
});

self.addEventListener('activate', (event) => {
  event.waitUntil(Promise.all([deleteOldCaches(), adoptKeptBuild().catch(ignore)]).then(() => self.clients.claim()));
});

self.addEventListener('fetch', (event) => {
  const { request } = event;
  const strategy = STRATEGIES[routeFor(request.url, request.mode, request.method)];
  if (strategy) event.respondWith(strategy(request, event));
});

self.addEventListener('message', (event) => {
  if (event.data?.type === 'keep-build') event.waitUntil(keepBuild(event.data.fonts));
});

function routeFor(address, mode, method = 'GET') {
  const url = parseUrl(address);
  if (method !== 'GET' || !url) return 'bypass';
  // A blob address shares the page's origin, but no cache can store it.
  if (!/^https?:$/.test(url.protocol) || url.origin !== self.location.origin) return 'bypass';
  if (url.pathname.startsWith('/api/') || url.pathname.endsWith('.apk')) return 'bypass';
  // The embedded backend answers on the page's own origin, and its answers are somebody's data.
  if (/^\/(rest|auth|storage)\/v1\//.test(url.pathname)) return 'bypass';
  if (mode === 'navigate') return 'network-first';
  return url.pathname.startsWith('/assets/') ? 'cache-first' : 'stale-while-revalidate';
}

async function storeFirstPage(cache) {
  if (!(await cache.match(START_PAGE))) await fetchPage(cache, START_PAGE);
}

async function networkFirst(request, event) {
  const cache = await caches.open(CACHE);
  const fromNetwork = fetchPage(cache, request);
  const patience = new Promise((resolve) => setTimeout(resolve, PATIENCE_MS, true));
  const isLate = await Promise.race([fromNetwork.then(() => false), patience]).catch(() => true);
  const page = (isLate && (await keptPage(cache, request.url, fromNetwork))) || (await fromNetwork);

  const shown = page.clone();
  const notePage = () => cache.put(OPEN_PAGES + event.resultingClientId, shown);
  event.waitUntil(pruneAssets(cache).catch(ignore).then(notePage).catch(ignore));
  // The next start is to have the new build, however late its page comes. One that comes in time opens, and then the
  // application asks for its files.
  const keepLatePage = async () => isLate && (await cache.match(NEWEST_PAGE)) && keepBuild([]);
  event.waitUntil(fromNetwork.then(keepLatePage).catch(ignore));
  return page;
}

async function cacheFirst(request) {
  const cache = await caches.open(CACHE);
  const cached = await cache.match(request.url);
  if (cached) {
    // Putting it again moves it to the end of the keys, which so stand in the order of last use.
    await cache.put(request.url, cached.clone()).catch(ignore);
    return cached;
  }
  return fetchAndStore(cache, request);
}

async function staleWhileRevalidate(request) {
  const cache = await caches.open(CACHE);
  const fromNetwork = fetchAndStore(cache, request);
  fromNetwork.catch(ignore);
  return (await cache.match(request.url)) ?? fromNetwork;
}

/** Kept under the bare address: many hosts answer with `Vary: Origin`, and a page asks with other headers than this. */
async function fetchAndStore(cache, request) {
  const response = await fetchOwn(request);
  if (response.ok) await cache.put(request.url ?? request, response.clone()).catch(ignore);
  return response;
}

/** The application has one page for all its addresses. Others, such as the legal ones, are kept under their own. */
async function fetchPage(cache, request) {
  const page = await fetchOwn(request);
  if (!page.ok) return page;
  const place = (await cache.match(NEWEST_PAGE)) ? NEWEST_PAGE : START_PAGE;
  await cache.put((await isStartPage(page)) ? place : request.url, page.clone()).catch(ignore);
  return page;
}

async function keptPage(cache, address, fromNetwork) {
  const own = await cache.match(address);
  if (own && !(await isStartPage(own))) return own;
  const page = await cache.match(START_PAGE);
  const named = page ? [...assetsReferencedBy(await page.clone().text())] : [];
  const missing = (await missingOf(cache, named)).filter((path) => !isFileList(path));
  if (missing.length === 0) return page;
  // The browser's own cache may have them. Where they have left the server, the late page is worth the wait.
  return Promise.any([fromNetwork.catch(() => page), fetchAll(cache, missing).then(() => page)]);
}

/** Fails unless they are then kept, whole. */
async function fetchAll(cache, paths) {
  await Promise.all(paths.map((path) => fetchAndStore(cache, path)));
  if ((await missingOf(cache, paths)).length > 0) throw new TypeError('Not all files have come');
}

async function isStartPage(page) {
  return assetsReferencedBy(await page.clone().text()).size > 0;
}

async function fetchOwn(request) {
  const response = await fetchWithTimeout(request);
  if (await isForeignPage(request, response)) throw new TypeError('Somebody else has answered');
  return response;
}

/** A browser has six connections to a server: as many requests that hang for good would shut the application out. */
async function fetchWithTimeout(request) {
  const limit = new AbortController();
  const timer = setTimeout(() => limit.abort(), HEADERS_LIMIT_MS);
  const { signal } = limit;
  try {
    // A host that says nothing about caching would leave the page to the browser's own cache, for days.
    const options = isPage(request) ? { signal, cache: 'no-cache' } : { signal };
    // A navigation's own request can't be given a signal. Its redirects are the browser's business.
    return await (request.mode === 'navigate'
      ? fetch(request.url, { ...options, redirect: 'manual' })
      : fetch(request, options));
  } finally {
    clearTimeout(timer);
    setTimeout(() => limit.abort(), BODY_LIMIT_MS);
  }
}

/** Kept in place of a page or of a script, it would stand there for good. Fails when the page breaks off. */
async function isForeignPage(request, response) {
  if (!response.headers.get('Content-Type')?.startsWith('text/html')) return false;
  return isPage(request) ? !(await response.clone().text()).includes(OWN_ICON) : response.ok;
}

function isPage(request) {
  return request === START_PAGE || request.mode === 'navigate';
}

async function pruneAssets(cache) {
  const requests = await cache.keys();
  const needed = new Set();
  for (const request of requests) {
    const [, windowId] = pathOf(request).split(OPEN_PAGES);
    if (windowId && !(await self.clients.get(windowId))) await cache.delete(request);
    else if (windowId || [START_PAGE, NEWEST_PAGE].includes(pathOf(request))) {
      for (const path of (await filesOfBuild(cache, await cache.match(request))).all) needed.add(path);
    }
  }
  const surplus = new Set(assetsToPrune(requests.map(pathOf), MAX_ASSETS, needed));
  await Promise.all(requests.filter((request) => surplus.has(pathOf(request))).map((request) => cache.delete(request)));
}

let keeping = Promise.resolve();

/** One after the other, since the next finds what the last has fetched. */
function keepBuild(fonts) {
  keeping = keeping.then(() => keepNewestBuild(fonts)).catch(ignore);
  return keeping;
}

async function keepNewestBuild(fonts) {
  const cache = await caches.open(CACHE);
  await storeFirstPage(cache);
  const page = (await cache.match(NEWEST_PAGE)) ?? (await cache.match(START_PAGE));
  const { all, ahead } = await filesOfBuild(cache, page.clone());
  const needed = [...fonts.filter((path) => all.includes(path)), ...ahead];
  const missing = await missingOf(cache, needed);
  async function fetchInTurn() {
    while (missing.length > 0) await fetchAndStore(cache, missing.shift());
  }
  await Promise.all(Array.from({ length: FETCHES_AHEAD }, fetchInTurn));
  // The site may have refused a file, and the device may be full.
  if ((await missingOf(cache, needed)).length > 0) return;
  // A newer page may have come meanwhile.
  if (!(await cache.match(NEWEST_PAGE))) await cache.put(NEWEST_PAGE, await cache.match(START_PAGE));
  await cache.put(START_PAGE, page);
}

/** The worker before this one knew no newest page. What it kept whole, too, is to last until the next build is whole. */
async function adoptKeptBuild() {
  const cache = await caches.open(CACHE);
  const page = await cache.match(START_PAGE);
  if (!page || (await cache.match(NEWEST_PAGE))) return;
  // The list is one of the files that the page names. It must not be fetched here: all requests wait for the activation.
  if ((await missingOf(cache, [...assetsReferencedBy(await page.clone().text())])).length > 0) return;
  const { ahead } = await filesOfBuild(cache, page.clone());
  if ((await missingOf(cache, ahead)).length === 0) await cache.put(NEWEST_PAGE, page);
}

async function missingOf(cache, paths) {
  const kept = new Set((await cache.keys()).map(pathOf));
  return paths.filter((path) => !kept.has(path));
}

/** Of the build that a start page belongs to. Fails when its list can't be had, and then nothing is pruned. */
async function filesOfBuild(cache, page) {
  const named = [...assetsReferencedBy(await page.text())];
  const listPath = named.find(isFileList);
  if (!listPath) return { all: named, ahead: [] };
  const { all, ahead } = await ((await cache.match(listPath)) ?? (await fetchAndStore(cache, listPath))).json();
  return { all: [...named, ...all], ahead };
}

/** The least recently used go first, but never one of the running build. */
function assetsToPrune(paths, limit, needed) {
  const assets = paths.filter((path) => path.startsWith('/assets/'));
  return assets.filter((path) => !needed.has(path)).slice(0, Math.max(0, assets.length - limit));
}

/** Names all files of its build. No page needs it to open. */
function isFileList(path) {
  return path.endsWith('.json');
}

function assetsReferencedBy(html) {
  return new Set(html.match(/\/assets\/[^"'\s>]+/g));
}

async function deleteOldCaches() {
  const names = await caches.keys();
  await Promise.all(names.filter(shouldDeleteCache).map((name) => caches.delete(name)));
}

function shouldDeleteCache(name) {
  return name.startsWith('kestrova-') && name !== CACHE;
}

/** With the query: the worker before this one kept start pages under whole addresses, and those are nobody's any more. */
function pathOf(request) {
  return request.url.slice(self.location.origin.length);
}

function parseUrl(address) {
  try {
    return new URL(address, self.location.origin);
  } catch {
    return null;
  }
}

/** A cache that is full or refuses must not cost the user a good answer. */
function ignore() {}
