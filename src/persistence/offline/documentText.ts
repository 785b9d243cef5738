import { memoized } from '@/model/slices/memoized';

const sliceText = memoized((slice: object) => JSON.stringify(slice));

/** The JSON of a document or of some of its slices. A slice that has not changed is not written out again. */
export function documentText(slices: object): string {
  const fields = Object.entries(slices)
    .filter(([, value]) => value !== undefined)
    .map(([name, value]) => `${JSON.stringify(name)}:${valueText(value)}`);
  return `{${fields.join()}}`;
}

export function valueText(value: unknown): string {
  return typeof value === 'object' && value !== null ? sliceText(value) : JSON.stringify(value);
}
