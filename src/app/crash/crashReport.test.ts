/*
 * Pins down the text of a crash report and the rules for repeats and the limit, using a sender
 * that always fails.
 */
import { expect, test } from 'vitest';
import { createCrashReporter, formatCrashReport } from './crashReport';

test('a report carries the top of the stack, and is cut to its limit', () => {
  const error = new TypeError('нет поля');
  error.stack = Array.from({ length: 20 }, (_, index) => `   line ${index + 1}`).join('\n');
  expect(formatCrashReport(error, 'экран')).toBe(
    'Автоотчёт о сбое (экран)\nTypeError: нет поля\n\nline 2\nline 3\nline 4\nline 5\nline 6\nline 7',
  );
  // 1499 characters and the ellipsis make 1500. The s flag lets the dot match line breaks.
  expect(formatCrashReport(new Error('я'.repeat(2000)), 'экран')).toMatch(/^.{1499}…$/s);
});

test('each error is reported once, three at most, whether or not the reports get through', () => {
  const sent: string[] = [];
  const report = createCrashReporter((text) => {
    sent.push(text.split('\n', 2).join(' '));
    return Promise.reject(new Error('offline'));
  });
  report(new Error('a'), 'экран');
  report(new Error('a'), 'экран');
  // A thrown string becomes an Error, but the context differs, so this is no repeat.
  report('a', 'необработанный отказ');
  report(new RangeError('b'), 'экран');
  report(new Error('c'), 'экран');
  expect(sent).toEqual([
    'Автоотчёт о сбое (экран) Error: a',
    'Автоотчёт о сбое (необработанный отказ) Error: a',
    'Автоотчёт о сбое (экран) RangeError: b',
  ]);
});
