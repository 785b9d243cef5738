import { once } from 'node:events';
import { createServer, type IncomingMessage, type RequestListener, type Server, type ServerResponse } from 'node:http';
import { createApiService } from './api/apiService';
import { createAuthService } from './auth/authService';
import type { Backend, BackendSettings } from './backend';
import type { DataFolder } from './dataFolder';
import { type Call, MEGABYTE, toCall } from './http/call';
import { Refusal, type Reply, type Service, sendReply } from './http/reply';
import { createStaticFiles } from './http/staticFiles';
import { createRestService } from './rest/restService';
import { createStorageService } from './storage/storageService';

export interface ServerOptions extends BackendSettings {
  /** 0 or none: any free port. */
  readonly port?: number | undefined;
  /** None: this machine only. */
  readonly host?: string | undefined;
  /** What answers all other addresses: the folder of the built application, or a development server. */
  readonly site?: string | ((server: Server) => Promise<RequestListener>) | undefined;
}

export interface LocalServer {
  readonly url: string;
  readonly port: number;
  /** Cuts all connections at once and returns when the database is no longer in use. */
  close(): Promise<void>;
}

/** Tokens travel in a header, never in a cookie, so any origin may ask. */
const SERVICE_HEADERS = {
  'access-control-allow-origin': '*',
  'access-control-expose-headers': 'content-range',
  'cache-control': 'no-store',
};
const PREFLIGHT: Reply = {
  status: 204,
  headers: {
    'access-control-allow-methods': 'GET, POST, PATCH, PUT, DELETE, OPTIONS',
    'access-control-allow-headers': 'authorization, apikey, content-type, prefer, range, x-client-info, x-upsert',
    'access-control-max-age': '7200',
  },
};

/** The stand-in for the hosted project and the deployment's functions, with the application on the same port. */
export async function startServer(data: DataFolder, options: ServerOptions = {}): Promise<LocalServer> {
  const { site, host = '127.0.0.1' } = options;
  const keys = { ...data.keys, publishableKey: options.publishableKey ?? data.keys.publishableKey };
  const backend: Backend = { ...data, keys, settings: options };
  const services = Object.entries({
    '/rest/v1': await createRestService(backend),
    '/auth/v1': createAuthService(backend),
    '/storage/v1': createStorageService(backend),
    '/api': createApiService(backend),
  });
  const files = typeof site === 'string' ? createStaticFiles(site) : null;
  const running = new Set<Promise<void>>();

  function run(service: Service, call: Call, response: ServerResponse): void {
    const work = serve(service, call, response).finally(() => running.delete(work));
    running.add(work);
  }

  function route(request: IncomingMessage, response: ServerResponse): void {
    const [path, service] = services.find(([start]) => request.url?.startsWith(`${start}/`)) ?? [''];
    if (service) {
      for (const [name, value] of Object.entries(SERVICE_HEADERS)) response.setHeader(name, value);
      if (request.method === 'OPTIONS') response.writeHead(PREFLIGHT.status, PREFLIGHT.headers).end();
      else run(service, toCall(request, path), response);
    } else if (files) run(files, toCall(request, path), response);
    else if (development) development(request, response);
    else response.writeHead(404).end();
  }

  // Lists of ids stand in the address. Idle connections are left to the client to close: a long statement
  // stops this process's timers, and a late one would cut a connection on which the next request already waits.
  const server = createServer({ maxHeaderSize: MEGABYTE, keepAliveTimeout: 0 }, route);
  const development = typeof site === 'function' ? await site(server) : null;
  await once(server.listen(options.port ?? 0, host), 'listening');
  const address = server.address();
  const port = typeof address === 'object' && address ? address.port : 0;
  return {
    url: `http://${host === '0.0.0.0' ? '127.0.0.1' : host.includes(':') ? `[${host}]` : host}:${port}`,
    port,
    async close() {
      const closed = once(server.close(), 'close');
      server.closeAllConnections();
      await Promise.all([closed, ...running]);
    },
  };
}

async function serve(service: Service, call: Call, response: ServerResponse): Promise<void> {
  try {
    await sendReply(response, call, await service.answer(call));
  } catch (error) {
    if (error instanceof Refusal) return sendReply(response, call, error.reply);
    if (call.isAbandoned()) return;
    // Only the stack: an error of the database carries the statement's values, which may be secret.
    console.error(`${call.method} ${call.path} failed:`, error instanceof Error ? error.stack : error);
    if (response.headersSent) response.destroy();
    else await sendReply(response, call, service.failure());
  }
}
