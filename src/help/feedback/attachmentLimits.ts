/** Which files may go with a message to the developer, and the words for those that may not. */
export const MAX_ATTACHMENTS = 10;
export const ATTACHMENT_PICKER_FILTER = 'image/*,.heic,.heif,application/pdf,.pdf';
/**
 * The limit is inclusive: files of 4194304 bytes in total still pass, one byte more doesn't.
 */
const MAX_BYTES = 4 * 1024 * 1024;
/**
 * The name and the type must both fit, so a.png with the type text/html is refused.
 */
const ALLOWED_NAME = /\.(png|jpe?g|webp|gif|hei[cf]|pdf)$/i;
/** Some systems give a HEIC photo no type at all. */
const ALLOWED_TYPE = /^(image\/(png|jpeg|webp|gif|hei[cf])|application\/pdf|)$/i;

const TOO_MANY = `Можно прикрепить не больше ${MAX_ATTACHMENTS} файлов`;
const emptyText = ({ name }: File) => `Файл «${name}» пустой`;
const unfitText = ({ name }: File) => `Можно прикрепить только картинки и PDF — «${name}» не подходит`;

export interface AttachmentMerge {
  readonly files: readonly File[];
  /** Why the first refused file was refused. */
  readonly problem: string | null;
  /** A file stayed out only for the total size, so smaller pictures may make room for it. */
  readonly overflow: boolean;
}

interface AttachmentProblem {
  readonly code: 'TOO_MANY_FILES' | 'EMPTY_FILE' | 'FILE_TYPE' | 'FILES_TOO_LARGE';
  readonly message: string;
}

/**
 * Adds candidates one by one without touching the attached array. A refused file doesn't stop the
 * loop, so later ones may still fit: of 3 MB, 2 MB and 1 MB the second stays out and the third
 * brings the total to exactly 4 MB.
 */
export function mergeFeedbackAttachments(attached: readonly File[], candidates: readonly File[]): AttachmentMerge {
  const files = [...attached];
  let problem: string | null = null;
  let overflow = false;
  for (const file of candidates) {
    // A file with the same name and size counts as already attached and is skipped without a
    // problem. This also catches duplicates within one selection.
    if (files.some(({ name, size }) => name === file.name && size === file.size)) continue;
    const refusal = refusalOf(file, files.length);
    if (refusal) {
      // Later refusals don't replace the first one's text.
      problem ??= refusal;
    } else if (totalSize(files) + file.size > MAX_BYTES) {
      problem ??= `Файл «${file.name}» не поместился: вместе с остальными больше 4 МБ`;
      overflow = true;
    } else {
      files.push(file);
    }
  }
  return { files, problem, overflow };
}

/**
 * Checks a finished list as a whole, unlike the merge, which judges each newcomer. The order sets
 * which problem is told when several apply: count, empty file, type, then total size. Null means
 * the list may be sent.
 */
export function validateFeedbackFiles(files: readonly File[]): AttachmentProblem | null {
  if (files.length > MAX_ATTACHMENTS) return { code: 'TOO_MANY_FILES', message: TOO_MANY };
  const empty = files.find(({ size }) => size === 0);
  if (empty) return { code: 'EMPTY_FILE', message: emptyText(empty) };
  const unfit = files.find((file) => !isAllowedAttachment(file));
  if (unfit) return { code: 'FILE_TYPE', message: unfitText(unfit) };
  return totalSize(files) > MAX_BYTES ? { code: 'FILES_TOO_LARGE', message: 'Файлы вместе больше 4 МБ' } : null;
}

function isAllowedAttachment({ name, type }: File): boolean {
  return ALLOWED_NAME.test(name.trim()) && ALLOWED_TYPE.test(type);
}

/**
 * The file's own faults come before the count, so an empty eleventh file is called empty. A file
 * over the limit by itself is refused here and therefore never sets overflow in the merge.
 */
function refusalOf(file: File, alreadyAttached: number): string | null {
  if (file.size === 0) return emptyText(file);
  if (!isAllowedAttachment(file)) return unfitText(file);
  if (alreadyAttached >= MAX_ATTACHMENTS) return TOO_MANY;
  return file.size > MAX_BYTES ? `Файл «${file.name}» больше 4 МБ — такой не отправить` : null;
}

function totalSize(files: readonly File[]): number {
  return files.reduce((sum, { size }) => sum + size, 0);
}
