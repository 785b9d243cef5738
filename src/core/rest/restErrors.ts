export const UNIQUE_VIOLATION = '23505';
export const FOREIGN_KEY_VIOLATION = '23503';

/** The backend answered, and the answer was no. */
export class RestRequestError extends Error {
  override readonly name = 'RestRequestError';
  readonly status: number;
  /** PostgreSQL's own error code. */
  readonly pgCode: string | undefined;
  readonly pgDetails: string | undefined;
  readonly pgHint: string | undefined;

  constructor(message: string, status: number, pgCode?: string, pgDetails?: string, pgHint?: string) {
    super(message);
    this.status = status;
    this.pgCode = pgCode;
    this.pgDetails = pgDetails;
    this.pgHint = pgHint;
  }
}

export class UpdateNotConfirmedError extends Error {
  override readonly name = 'UpdateNotConfirmedError';
  /** The row doesn't exist, or a row rule hides it. */
  readonly noRows: boolean;

  constructor(noRows: boolean) {
    super(noRows ? 'No rows updated' : 'Update response did not confirm the expected row');
    this.noRows = noRows;
  }
}

export function isForeignKeyViolation(error: unknown): boolean {
  return error instanceof RestRequestError && error.pgCode === FOREIGN_KEY_VIOLATION;
}

export function isUniqueViolation(error: unknown): boolean {
  return error instanceof RestRequestError && error.pgCode === UNIQUE_VIOLATION;
}

/** The write surely did not happen. After silence, or the 5xx of a gateway that gave up waiting, it may have. */
export function isRefusal(error: unknown): boolean {
  return error instanceof RestRequestError && error.status < 500;
}
