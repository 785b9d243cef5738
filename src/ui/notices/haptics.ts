import { getTelegramWebApp, tryTelegram } from '@/core/telegram/webApp';

type Signal = 'medium' | 'heavy' | 'success';

/** A set is logged. */
export const hapticTap = () => haptic('medium', [40]);
/** The last planned set of an exercise is logged. */
export const hapticStrong = () => haptic('heavy', [40, 60, 40]);
/** A workout is finished. */
export const hapticSuccess = () => haptic('success', [60, 60, 60, 60, 250]);
export const hapticRestOver = () => haptic('success', [120, 70, 120]);

/** Telegram comes first: on an iPhone it is the only way to the vibration motor. */
function haptic(signal: Signal, pattern: number[]): void {
  if (tryTelegram(() => sendToTelegram(signal))) return;
  try {
    navigator.vibrate(pattern);
  } catch {
    // A device that can't vibrate stays still.
  }
}

function sendToTelegram(signal: Signal): boolean {
  const feedback = getTelegramWebApp()?.HapticFeedback;
  if (signal === 'success' && feedback?.notificationOccurred) feedback.notificationOccurred(signal);
  else if (signal !== 'success' && feedback?.impactOccurred) feedback.impactOccurred(signal);
  else return false;
  return true;
}
