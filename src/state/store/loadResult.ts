/*
 * Turns a load that may throw into a value that is either ready or a failure, so that callers
 * branch on a status and need no catch. A time limit can be laid over such a result: it settles
 * the wait but leaves the load running, and hands over a state that comes afterwards by another
 * way. Whether a failure is worth another try is read from the failure alone.
 */
import { defined } from '@/core/fields';
import { httpStatusOf, isNetworkFailure } from '@/core/rest/failureKinds';
import type { AppState } from '@/model/records/appState';

export interface LoadFailure {
  readonly status: 'error';
  readonly message: string;
  readonly isNetworkError?: true;
  readonly httpStatus?: number;
}

export type LoadResult = { readonly status: 'ready'; readonly state: AppState } | LoadFailure;

const TOOK_TOO_LONG: LoadFailure = {
  status: 'error',
  message:
    'Загрузка заняла слишком долго. Проверьте подключение к интернету, отключите VPN или прокси и попробуйте ещё раз.',
  isNetworkError: true,
};

export async function loadAsResult(load: () => Promise<AppState>): Promise<LoadResult> {
  try {
    return { status: 'ready', state: await load() };
  } catch (error) {
    return toLoadFailure(error);
  }
}

export function toLoadFailure(error: unknown): LoadFailure {
  return defined({
    status: 'error',
    message: (error instanceof Error && error.message) || 'Не удалось загрузить данные',
    isNetworkError: isNetworkFailure(error) || undefined,
    httpStatus: httpStatusOf(error),
  });
}

/** `timeLeft` is asked anew when it has run out. A state that arrives after the limit goes to `onLate`; a late failure is dropped. */
export function loadWithTimeLimit(
  loading: Promise<LoadResult>,
  timeLeft: () => number,
  onLate: (state: AppState) => void,
): Promise<LoadResult> {
  return new Promise((resolve) => {
    let late = false;
    let timer = setTimeout(function check() {
      // When the limit has moved on in the meantime, say by 3000 ms, the check is only put off by
      // that much.
      late = timeLeft() <= 0;
      if (late) resolve(TOOK_TOO_LONG);
      else timer = setTimeout(check, timeLeft());
    }, timeLeft());
    void loading.then((result) => {
      clearTimeout(timer);
      // The promise is settled once late is set, so a late state can reach the caller only through
      // onLate.
      if (!late) resolve(result);
      else if (result.status === 'ready') onLate(result.state);
    });
  });
}

/**
 * A missing status counts as 0: 503 gives true, while 400 or a plain error gives false unless the
 * network failed.
 */
export function isRetryableLoadFailure({ isNetworkError, httpStatus = 0 }: LoadFailure): boolean {
  return isNetworkError === true || httpStatus >= 500;
}
