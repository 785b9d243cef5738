import { cutText } from '@/core/text/cutText';

type CrashContext = 'экран' | 'необработанный отказ';
type CrashReporter = (error: unknown, context: CrashContext) => void;

const CRASH_REPORT_MAX_LENGTH = 1500;
const MAX_REPORTS = 3;
const MAX_STACK_LINES = 6;

/** Reports each error once, and only the first few: a screen that fails on every draw must not flood the inbox. */
export function createCrashReporter(send: (text: string) => Promise<unknown>): CrashReporter {
  const sent = new Set<string>();
  return (error, context) => {
    if (sent.size >= MAX_REPORTS) return;
    const text = formatCrashReport(error, context);
    const key = text.split('\n', 2).join('\n');
    if (sent.has(key)) return;
    sent.add(key);
    // Left unhandled, a failed report would be reported in its turn.
    send(text).catch(() => {});
  };
}

export function formatCrashReport(thrown: unknown, context: CrashContext): string {
  const { name, message, stack = '' } = thrown instanceof Error ? thrown : new Error(String(thrown));
  const frames = stack
    .split('\n')
    .slice(1, 1 + MAX_STACK_LINES)
    .map((line) => line.trim())
    .filter(Boolean);
  const lines = [`Автоотчёт о сбое (${context})`, `${name}: ${message}`, ...(frames.length > 0 ? ['', ...frames] : [])];
  return cutText(lines.join('\n'), CRASH_REPORT_MAX_LENGTH);
}
