export const PAYMENT_RECEIPTS_BUCKET = 'payment-receipts';

export const RECEIPT_MAX_BYTES = 10 * 1024 * 1024;

const EXTENSION_BY_TYPE: ReadonlyMap<string, string> = new Map([
  ['image/jpeg', 'jpg'],
  ['image/png', 'png'],
  ['image/webp', 'webp'],
  ['image/heic', 'heic'],
  ['image/heif', 'heif'],
  ['application/pdf', 'pdf'],
]);

/** For the file picker. */
export const RECEIPT_ACCEPT = [...EXTENSION_BY_TYPE.keys()].join(',');

const WRONG_TYPE = 'Чек — фото или PDF';

type ReceiptFile = Pick<Blob, 'type' | 'size'>;

interface ClaimFormErrors {
  readonly amount: string | null;
  readonly file: string | null;
}

export function validateReceiptFile(file: ReceiptFile): string | null {
  if (!EXTENSION_BY_TYPE.has(file.type)) return WRONG_TYPE;
  if (file.size === 0) return 'Файл пустой';
  return file.size > RECEIPT_MAX_BYTES ? 'Файл больше 10 МБ' : null;
}

/** Null when the form may be sent; a receipt is optional. */
export function claimFormErrors(
  amountError: string | null | undefined,
  file: ReceiptFile | null,
): ClaimFormErrors | null {
  const errors = { amount: amountError || null, file: file && validateReceiptFile(file) };
  return errors.amount || errors.file ? errors : null;
}

/** One folder per coach and in it one per client, so that either can be removed whole. The ids are the backend's. */
export function buildReceiptPath(coachUserId: string, clientDbId: string, claimDbId: string, fileType: string): string {
  const extension = EXTENSION_BY_TYPE.get(fileType);
  if (!extension) throw new Error(WRONG_TYPE);
  return `${coachUserId}/${clientDbId}/${claimDbId}.${extension}`;
}
