/*
 * Reads the local server's settings from the command line and the environment, starts it on a data
 * folder and holds the process until a stop signal. serveUntilStopped takes over the data folder
 * and closes it after a failed start as well as at the end.
 */
import { isAbsolute, relative, resolve } from 'node:path';
import { parseArgs } from 'node:util';
import type { DataFolder } from '../backend/local/dataFolder';
import { type ServerOptions, startServer } from '../backend/local/server';
import { ROOT } from './packageProgram';

export interface ServeOptions extends ServerOptions {
  readonly folder: string;
}

/** The folder named by `--data`, else by KESTROVA_DATA, else `.data`. */
export function dataFolderPath(named?: string): string {
  // A relative path counts from ROOT, not from the directory the command was run in; an absolute
  // one stays as it is.
  return resolve(ROOT, named ?? (process.env['KESTROVA_DATA'] || '.data'));
}

/** `--port`, `--host` and `--data`, and the settings of the `/api/` stand-ins from the environment. */
export function readServeOptions(defaultPort: number): ServeOptions {
  const text = { type: 'string' } as const;
  const { values } = parseArgs({ options: { port: text, host: text, data: text } });
  const port = values.port ?? (process.env['PORT'] || String(defaultPort));
  // The pattern turns away "-1", "80.5" and "1e3", all of which Number would accept.
  if (!/^\d+$/.test(port) || Number(port) > 65_535) throw new Error(`"${port}" is not a port.`);
  return {
    folder: dataFolderPath(values.data),
    port: Number(port),
    host: values.host,
    telegramBotToken: process.env['KESTROVA_TELEGRAM_BOT_TOKEN'],
    transcript: process.env['KESTROVA_TRANSCRIPT'],
  };
}

/** Serves until the process is told to stop, then closes the database in good order. */
export async function serveUntilStopped(data: DataFolder, options: ServeOptions): Promise<void> {
  const server = await startServer(data, options).catch(async (error: NodeJS.ErrnoException) => {
    await data.close();
    if (error.code !== 'EADDRINUSE') throw error;
    // If 3000 is taken, the hint names 3001, with the npm script that is running now.
    const command = `npm run ${process.env['npm_lifecycle_event'] ?? 'start'} -- --port ${Number(options.port) + 1}`;
    throw new Error(`Port ${options.port} is taken. Name another: ${command}`);
  });
  const stopped = new Promise((stop) => {
    // A listener replaces Node's own exit on these signals, so the closing below gets its turn.
    for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, stop);
  });
  console.log(`
  Kestrova is running at ${server.url}

  Data:    ${shown(options.folder)}
  Outbox:  ${shown(data.outboxFolder)} (e-mailed codes and Telegram messages land here)
  Stop with Ctrl+C.
`);
  await stopped;
  await server.close();
  await data.close();
  process.exit(0);
}

function shown(path: string): string {
  // On Windows a path on another drive has no relative form and comes back absolute, so it is
  // shown in full.
  const inside = relative(ROOT, path);
  return inside.startsWith('..') || isAbsolute(inside) ? path : inside;
}
