/*
 * Checks a feedback message with its attachments and puts it in the outbox. Of each file only the
 * name and size are kept; the content goes no further. The checks run before the hourly limit is
 * touched, and the outbox is written last.
 */
import { listOf } from '@/core/narrow';
import { MEGABYTE } from '../http/call';
import { putInOutbox } from '../outbox';
import { createRateLimit } from '../rateLimit';
import { ApiError, type ApiRequest, badRequest, readFields, trimmed } from './apiRequest';

const LONGEST_MESSAGE = 2000;
const MOST_FILES = 10;
const MOST_BYTES = 4 * MEGABYTE;
const EXTENSION = /\.(png|jpe?g|webp|gif|hei[cf]|pdf)$/i;
/** A form gives a file without a type the type `application/octet-stream`. */
const TYPE = /^(image\/(png|jpeg|webp|gif|hei[cf])|application\/(pdf|octet-stream)|)$/i;

export function createFeedback(): (request: ApiRequest) => Promise<object> {
  // Created outside the returned function: inside it, each request would start with a fresh count.
  const hourly = createRateLimit(20, 60);
  return async ({ backend, call, user }) => {
    // The extra megabyte leaves room for the text and the form's own framing, so files of exactly
    // 4 MB together still get through.
    const fields = await readFields(call, MOST_BYTES + MEGABYTE, tooLarge());
    // A form carries each line break as two characters, and the sheet has counted it as one.
    const text = trimmed(fields['message']).replaceAll('\r\n', '\n');
    if (!text) throw new ApiError(400, 'EMPTY_MESSAGE', 'Напишите сообщение');
    if (text.length > LONGEST_MESSAGE) {
      throw new ApiError(400, 'MESSAGE_TOO_LONG', `Сообщение длиннее ${LONGEST_MESSAGE} символов`);
    }
    const files = checkedFiles(listOf(fields['files'])).map(({ name, size }) => ({ name, size }));
    // Taken after the checks, so a message refused for its text or files does not use up the hour.
    if (!hourly.take(user.id)) throw new ApiError(429, 'RATE_LIMITED', 'Слишком много сообщений. Попробуйте через час');
    // These three are recorded as the sender gives them, empty when missing, while `email` below
    // is the account's.
    const [name, role, build] = ['name', 'role', 'build'].map((field) => trimmed(fields[field]));
    await putInOutbox(backend, {
      kind: 'feedback',
      userId: user.id,
      payload: { email: user.email, name, role, build, files, text },
    });
    return {};
  };
}

function checkedFiles(files: readonly unknown[]): readonly File[] {
  // A text part that is also named `files` ends up in the list too, and is refused here.
  if (!files.every((file) => file instanceof File)) throw badRequest();
  if (files.length > MOST_FILES)
    throw new ApiError(400, 'TOO_MANY_FILES', `Можно прикрепить не больше ${MOST_FILES} файлов`);
  const empty = files.find((file) => file.size === 0);
  if (empty) throw new ApiError(400, 'EMPTY_FILE', `Файл «${empty.name}» пустой`);
  // Name and type must both fit: `a.png` sent as `text/html` is refused, and a file without a type
  // is judged by its extension.
  const unfit = files.find((file) => !EXTENSION.test(file.name.trim()) || !TYPE.test(file.type));
  if (unfit)
    throw new ApiError(400, 'FILE_TYPE', `Можно прикрепить только картинки и PDF — «${unfit.name}» не подходит`);
  // Exactly `MOST_BYTES` still passes.
  if (files.reduce((sum, file) => sum + file.size, 0) > MOST_BYTES) throw tooLarge();
  return files;
}

function tooLarge(): ApiError {
  return new ApiError(413, 'FILES_TOO_LARGE', 'Файлы вместе больше 4 МБ');
}
