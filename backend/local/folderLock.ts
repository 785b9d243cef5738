import { createHash } from 'node:crypto';
import { realpathSync, rmSync } from 'node:fs';
import { connect, createServer, type Server } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

export interface FolderLock {
  release(): Promise<void>;
}

/**
 * Takes a folder for this process alone; null when another holds it.
 * The lock is a listening socket named after the folder: unlike a file with a process id, it dies with its process.
 */
export async function tryLockFolder(folder: string): Promise<FolderLock | null> {
  const name = `kestrova-${createHash('sha256').update(realpathSync(folder)).digest('hex').slice(0, 24)}`;
  const server = await listenAs(name);
  return server && { release: () => new Promise((resolve) => server.close(() => resolve())) };
}

async function listenAs(name: string): Promise<Server | null> {
  if (process.platform === 'linux') return listen(`\0${name}`);
  if (process.platform === 'win32') return listen(`\\\\.\\pipe\\${name}`);
  // Elsewhere the socket is a file, which a killed process leaves behind.
  const file = join(tmpdir(), name);
  const server = await listen(file);
  if (server || (await isAnswered(file))) return server;
  rmSync(file, { force: true });
  return listen(file);
}

function listen(address: string): Promise<Server | null> {
  return new Promise((resolve, reject) => {
    const server = createServer((socket) => socket.end()).unref();
    server.once('error', (error: NodeJS.ErrnoException) =>
      error.code === 'EADDRINUSE' ? resolve(null) : reject(error),
    );
    server.listen(address, () => resolve(server));
  });
}

function isAnswered(address: string): Promise<boolean> {
  return new Promise((resolve) => {
    const socket = connect(address, () => {
      socket.destroy();
      resolve(true);
    });
    socket.once('error', () => resolve(false));
  });
}
