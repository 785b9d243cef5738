/*
 * Each row changes a few facts about an iPhone visitor and checks the chosen mode. Together they
 * fix the order of the checks: being installed beats the Telegram shortcut, Telegram hides the
 * browser's prompt, and that prompt beats the iOS hint.
 */
import { expect, it } from 'vitest';
import { type InstallFacts, installPromptMode } from './installPromptMode';

const IPHONE: InstallFacts = {
  installed: false,
  inTelegram: false,
  telegramOffersShortcut: false,
  browserOffersPrompt: false,
  userAgent: 'Mozilla/5.0 (iPhone; CPU iPhone OS 17_0 like Mac OS X)',
};

it.each<[Partial<InstallFacts>, string | null]>([
  [{}, 'ios-hint'],
  [{ userAgent: 'Mozilla/5.0 (Linux; Android 13; like iPhone)' }, null],
  [{ browserOffersPrompt: true }, 'prompt'],
  [{ browserOffersPrompt: true, inTelegram: true }, null],
  [{ inTelegram: true, telegramOffersShortcut: true }, 'telegram'],
  [{ inTelegram: true, telegramOffersShortcut: true, installed: true }, null],
])('%j gives %s', (facts, mode) => {
  expect(installPromptMode({ ...IPHONE, ...facts })).toBe(mode);
});
