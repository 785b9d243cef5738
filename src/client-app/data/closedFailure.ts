import { isForbidden } from '@/core/rest/failureKinds';

/** The coach may have archived the card a moment ago: the server then takes nothing more from it. */
export const closedFailure =
  (usual: string, closed = 'Не получилось: тренер закрыл вашу карточку. Напишите ему, если хотите вернуться.') =>
  (error: unknown) =>
    isForbidden(error) ? closed : usual;
