/*
 * Checks which paths are refused and how the characters of the others are encoded.
 */
import { expect, test } from 'vitest';
import { storedFileUrl } from './storedFileUrl';

test.each(['../../../auth/v1/logout', 'a/./b', 'a//b', '/a', 'a/', ''])('the path "%s" is refused', (path) => {
  expect(() => storedFileUrl('sign', 'receipts', path, 'Нет чека')).toThrow('Нет чека');
});

test('nothing in a segment can steer the request', () => {
  const url = new URL(storedFileUrl('authenticated', 'receipts', 'a/%2e%2e/..\\x?y#z', ''), 'https://backend.test');
  // A url parser reads `%2e%2e` as `..`, so its percent sign must itself become `%25`.
  expect(url.pathname).toBe('/storage/v1/object/authenticated/receipts/a/%252e%252e/..%5Cx%3Fy%23z');
});
