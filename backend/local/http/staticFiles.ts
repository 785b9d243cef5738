import { readFile, stat } from 'node:fs/promises';
import { extname, join, resolve, sep } from 'node:path';
import { promisify } from 'node:util';
import { gzip } from 'node:zlib';
import { decodePath } from './call';
import { acceptsGzip, type Reply, type Service } from './reply';

const TYPES: Readonly<Record<string, string>> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.mjs': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.txt': 'text/plain; charset=utf-8',
  '.json': 'application/json',
  '.map': 'application/json',
  '.webmanifest': 'application/manifest+json',
  '.wasm': 'application/wasm',
  '.pdf': 'application/pdf',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.webp': 'image/webp',
  '.ico': 'image/x-icon',
  '.woff2': 'font/woff2',
  '.woff': 'font/woff',
  '.ttf': 'font/ttf',
  '.mp3': 'audio/mpeg',
  '.mp4': 'video/mp4',
};
const COMPRESSIBLE = /^text\/|json|xml|wasm|ttf/;

const compress = promisify(gzip);

/** Serves the built application. */
export function createStaticFiles(folder: string): Service {
  const root = resolve(folder);
  const packed = new Map<string, { readonly etag: string; readonly bytes: Buffer }>();

  async function packedBytes(file: string, etag: string): Promise<Buffer> {
    const known = packed.get(file);
    if (known?.etag === etag) return known.bytes;
    const bytes = await compress(await readFile(file), { level: 9 });
    packed.set(file, { etag, bytes });
    return bytes;
  }

  return {
    async answer(call) {
      if (call.method !== 'GET' && call.method !== 'HEAD') return plain(405, 'Method not allowed');
      const found = await findFile(root, call.path);
      if (!found) return plain(404, 'Not found');
      const type = TYPES[extname(found.file)] ?? 'application/octet-stream';
      // The names of assets carry a hash of their content; everything else must be asked about each time.
      const isAsset = found.file.startsWith(join(root, 'assets') + sep);
      const headers = {
        'content-type': type,
        'cache-control': isAsset ? 'public, max-age=31536000, immutable' : 'no-cache',
        etag: found.etag,
        // As many hosts answer: what the service worker keeps must open with it.
        vary: 'accept-encoding, origin',
      };
      if (call.header('if-none-match') === found.etag) return { status: 304, headers };
      if (!COMPRESSIBLE.test(type) || !acceptsGzip(call))
        return { status: 200, headers, body: await readFile(found.file) };
      const body = await packedBytes(found.file, found.etag);
      return { status: 200, headers: { ...headers, 'content-encoding': 'gzip' }, body };
    },
    failure: () => plain(500, 'Internal error'),
  };
}

/**
 * An address without an extension, such as an invitation's /j/CODE, is a page of the application.
 * A missing script must stay missing: that is how a tab with an old build learns that it has to reload.
 */
async function findFile(root: string, encodedPath: string): Promise<{ file: string; etag: string } | null> {
  const path = decodePath(encodedPath);
  if (path === null || /(^|[/\\])\./.test(path)) return null;
  const candidates = extname(path) ? [path] : [`${path}.html`, `${path}/index.html`, 'index.html'];
  for (const candidate of candidates) {
    const file = join(root, candidate);
    const info = await stat(file).catch(() => null);
    if (info?.isFile()) return { file, etag: `W/"${info.size}-${info.mtimeMs}"` };
  }
  return null;
}

function plain(status: number, body: string): Reply {
  return { status, headers: { 'content-type': 'text/plain; charset=utf-8' }, body };
}
