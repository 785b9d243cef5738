import { installPromptHint } from '@/core/install/installPromptMode';
import { useInstallPrompt } from '@/core/install/useInstallPrompt';
import type { FirstStepRow } from './FirstStepsCard';

/** One row or none. It is never done, so it is added after asking whether all steps are. */
export function useInstallStep(): readonly FirstStepRow[] {
  const { visible, mode, install } = useInstallPrompt();
  if (!visible) return [];
  const onClick = mode === 'ios-hint' ? undefined : install;
  return [{ id: 'install', title: 'Иконка на телефоне', hint: installPromptHint(mode), done: false, onClick }];
}
