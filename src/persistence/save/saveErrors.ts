/*
 * Wraps a failure in an error that names the step of the save it came from and copies what the
 * backend attached to it. runSaveStep does this for whatever an operation throws.
 * InvalidCloudIdError gathers bad ids by step into one message, and its `kind` is copied like any
 * other field once it becomes the cause of a SaveStepError.
 */
import { isRecord, textOrNull } from '@/core/narrow';

/** One step of a save failed. It carries on what the backend said. */
export class SaveStepError extends Error {
  override readonly name = 'SaveStepError';
  readonly step: string;
  readonly status: number | undefined;
  readonly pgCode: string | undefined;
  readonly pgDetails: string | undefined;
  readonly pgHint: string | undefined;
  readonly kind: string | undefined;
  /** In the coach's words, the record that the server refused. Everything that doesn't hang on it has been saved. */
  readonly record: string | undefined;

  constructor(step: string, cause: unknown, record?: string) {
    super(`${step}: ${cause instanceof Error ? cause.message : String(cause)}`, { cause });
    // A cause can be anything that was thrown, so a field is copied only if it has the expected
    // type and is undefined otherwise.
    const fields = isRecord(cause) ? cause : {};
    const text = (field: string) => textOrNull(fields[field]) ?? undefined;
    this.step = step;
    this.status = typeof fields['status'] === 'number' ? fields['status'] : undefined;
    this.pgCode = text('pgCode');
    this.pgDetails = text('pgDetails');
    this.pgHint = text('pgHint');
    this.kind = text('kind');
    this.record = record;
  }
}

export interface InvalidIds {
  readonly step: string;
  readonly ids: readonly unknown[];
}

const EXAMPLE_LENGTH = 40;

export class InvalidCloudIdError extends Error {
  override readonly name = 'InvalidCloudIdError';
  readonly kind = 'invalid-id';
  readonly invalid: readonly InvalidIds[];

  constructor(invalid: readonly InvalidIds[]) {
    // Spreading cuts by code points, so a surrogate pair is never split: 50 characters are shown
    // as the first 40, in quotes.
    const example = (id: unknown) => JSON.stringify([...String(id)].slice(0, EXAMPLE_LENGTH).join(''));
    // Needs at least one id in `ids`, as collectInvalidCloudIds ensures.
    const entries = invalid.map(({ step, ids }) => `${step}: ${ids.length} (например ${example(ids[0])})`);
    super(`неверный id для uuid-колонки — ${entries.join('; ')}`);
    this.invalid = invalid;
  }
}

export async function runSaveStep(step: string, operation: () => Promise<void>): Promise<void> {
  try {
    await operation();
  } catch (error) {
    throw new SaveStepError(step, error);
  }
}
