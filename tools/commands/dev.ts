/*
 * Opens the data folder, then serves it together with a Vite server that runs as middleware on the
 * same HTTP server.
 */
import type { Server } from 'node:http';
import { join } from 'node:path';
import { createServer, normalizePath } from 'vite';
import { openDataFolder } from '../../backend/local/dataFolder';
import { embeddedSettings } from '../buildSettings';
import { readServeOptions, serveUntilStopped } from '../serve';

const options = readServeOptions(5173);
const data = await openDataFolder(options.folder);
// Must come before startVite runs, because Vite takes its environment when the server is created.
Object.assign(process.env, embeddedSettings(data.keys.publishableKey));
await serveUntilStopped(data, { ...options, site: startVite });

async function startVite(server: Server) {
  // The pattern is a glob, which needs forward slashes on Windows too.
  const dataFiles = normalizePath(join(options.folder, '**'));
  const vite = await createServer({
    clearScreen: false,
    server: { middlewareMode: true, ws: { server }, watch: { ignored: [dataFiles] }, fs: { deny: [dataFiles] } },
  });
  return vite.middlewares;
}
