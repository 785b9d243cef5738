/**
 * The line between one device and the backend: a proxy that really drops the connection, or that hangs, breaks off and
 * lies as the line of a basement does. Cuts spare the application's own files, which come from its worker.
 */
import { once } from 'node:events';
import { createServer, request as forward, type IncomingMessage, type ServerResponse } from 'node:http';
import { buffer } from 'node:stream/consumers';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { NETWORK_RETRY_DELAYS_MS } from '@/core/rest/transport';

export type Cut = 'before the request' | 'before the answer';

/**
 * Neither answers nor refuses, answers when nobody waits any more, falls silent inside the answer, or answers with
 * somebody else's page.
 */
export type Trouble = 'silence' | 'a late answer' | 'half an answer' | 'a foreign page';

export const LINE_IS_DOWN = /net::ERR_(CONNECTION_RESET|EMPTY_RESPONSE)/;

export interface Call {
  /** "POST workout_sets" */
  readonly name: string;
  readonly url: string;
  readonly body: string;
}

export interface Line {
  readonly proxy: { readonly server: string };
  /** Sees each call while the line is up, and may hold it back. After a cut nothing gets through. */
  onCall: ((call: Call) => Cut | undefined | Promise<Cut | undefined>) | null;
  cut(): void;
  /** Until the line is mended, whatever has a matching address meets this. What hangs by then hangs for good. */
  suffer(trouble: Trouble, addresses?: RegExp): void;
  /** The page is not told. */
  mend(): void;
  /** The page hears of it, as it does when a phone finds its network. */
  comeBack(page: Page): Promise<void>;
  /** Once, when this call is next on its way. */
  before(name: string, happen: () => Promise<unknown>): void;
  close(): void;
}

/** Longer than the service worker waits for a start page. */
const LATE_MS = 5000;
const SERVICE = /^\/(\w+\/v1|api)\//;

export async function openLine(): Promise<Line> {
  let up = true;
  let troubles: { readonly trouble: Trouble; readonly addresses: RegExp }[] = [];

  async function carry(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const { method, url = '', headers, socket } = request;
    const { pathname } = new URL(url);
    const body = await buffer(request);
    const call = { name: `${method} ${pathname.replace(SERVICE, '')}`, url, body: body.toString() };
    const cut = !SERVICE.test(pathname) ? undefined : up ? await line.onCall?.(call) : 'before the request';
    if (cut) up = false;
    if (cut === 'before the request') return void socket.resetAndDestroy();
    const trouble = troubles.find(({ addresses }) => addresses.test(url))?.trouble;
    if (trouble === 'silence') return;
    if (trouble === 'a late answer') await sleep(LATE_MS);
    if (trouble === 'a foreign page') {
      return void response.writeHead(200, { 'content-type': 'text/html' }).end('<title>Wi-Fi</title>Введите номер');
    }

    const answer = await new Promise<IncomingMessage>((resolve, reject) => {
      forward(url, { method, headers }, resolve).on('error', reject).end(body);
    });
    const answerBody = await buffer(answer);
    if (cut) socket.resetAndDestroy();
    else if (trouble === 'half an answer') {
      const { 'content-length': _, ...headers } = answer.headers;
      response.writeHead(answer.statusCode ?? 502, headers).flushHeaders();
      response.write(answerBody.subarray(0, answerBody.length / 2));
    } else response.writeHead(answer.statusCode ?? 502, answer.headers).end(answerBody);
  }

  // A failure on either side reaches the page as a broken connection.
  const server = createServer({ keepAliveTimeout: 0 }, (request, response) => {
    carry(request, response).catch((error) => response.destroy(error));
  });
  await once(server.listen(0, '127.0.0.1'), 'listening');
  const address = server.address();

  const line: Line = {
    proxy: { server: `http://127.0.0.1:${typeof address === 'object' && address?.port}` },
    onCall: null,
    cut() {
      up = false;
    },
    suffer(trouble, addresses = /./) {
      troubles = [...troubles, { trouble, addresses }];
    },
    mend() {
      up = true;
      troubles = [];
    },
    async comeBack(page) {
      line.mend();
      await page.evaluate(() => void dispatchEvent(new Event('online')));
    },
    before(name, happen) {
      line.onCall = async (call) => {
        if (call.name !== name) return;
        line.onCall = null;
        await happen();
      };
    },
    close: () => server.close().closeAllConnections(),
  };
  return line;
}

/** On this device a failed request is repeated as often as ever, but at once. */
export async function skipRetryPauses(page: Page): Promise<void> {
  await page.context().addInitScript((pauses) => {
    const start = window.setTimeout;
    Object.assign(window, {
      setTimeout: (work: TimerHandler, delay = 0, ...rest: unknown[]) =>
        start(work, pauses.includes(delay) ? 0 : delay, ...rest),
    });
  }, NETWORK_RETRY_DELAYS_MS);
}
