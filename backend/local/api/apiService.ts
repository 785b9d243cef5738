/*
 * Finds the function for a call's path, runs it for the signed-in user and sends its result as
 * JSON. The checks go from user to path to method, so a caller who is not signed in gets 401
 * whatever he asks for. An `ApiError` thrown on the way becomes a reply with its own status; other
 * errors are passed on.
 */
import { randomUUID } from 'node:crypto';
import { signedInUser } from '../auth/sessions';
import type { Backend } from '../backend';
import { json, type Reply, type Service } from '../http/reply';
import { ApiError, type ApiRequest } from './apiRequest';
import { assistant } from './assistant';
import { createFeedback } from './feedback';
import { bodyCompositionPhoto, notebookPhoto } from './photos';
import { clientTelegram } from './telegram';
import { transcribe } from './transcribe';
import { voiceCommand } from './voiceCommand';

/**
 * `/api/`: stand-ins for the deployment's functions. There is no recogniser, assistant or Telegram behind them:
 * they check what the real ones check, answer marked samples, and otherwise say that they are not connected.
 */
export function createApiService(backend: Backend): Service {
  // The paths come without `/api`. `createFeedback()` runs once per service, so its hourly count
  // is shared by all requests to it.
  const functions = new Map<string, (request: ApiRequest) => Promise<object>>([
    ['/assistant', assistant],
    ['/body-composition-photo', bodyCompositionPhoto],
    ['/client-telegram', clientTelegram],
    ['/feedback', createFeedback()],
    ['/notebook-photo', notebookPhoto],
    ['/parse-voice-command', voiceCommand],
    ['/transcribe', transcribe],
  ]);
  return {
    async answer(call) {
      // Made before the first check, so that even a 401 carries an id.
      const requestId = randomUUID();
      try {
        const user = await signedInUser(backend, call);
        if (!user) throw new ApiError(401, 'UNAUTHORIZED', 'Требуется вход в аккаунт');
        const run = functions.get(call.path);
        if (!run) throw new ApiError(404, 'NOT_FOUND', 'Такой функции нет');
        if (call.method !== 'POST') throw new ApiError(405, 'METHOD_NOT_ALLOWED', 'Метод не поддерживается');
        // The await keeps a rejected function inside this `try`; otherwise its `ApiError` would
        // miss the `catch`.
        return json(await run({ backend, call, user, requestId }));
      } catch (error) {
        if (error instanceof ApiError) return errorReply(error, requestId);
        throw error;
      }
    },
    // No call is at hand here, so the reply gets an id of its own.
    failure: () => errorReply(new ApiError(500, 'INTERNAL_ERROR', 'Ошибка сервера. Попробуйте позже'), randomUUID()),
  };
}

function errorReply({ status, code, message }: ApiError, requestId: string): Reply {
  return json({ error: { code, message, requestId } }, status);
}
