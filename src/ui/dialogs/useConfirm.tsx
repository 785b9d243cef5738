import type { ComponentProps, ReactNode } from 'react';
import { ConfirmModal } from './ConfirmModal';
import { useRecordSheet } from './useRecordSheet';

interface Question extends Omit<ComponentProps<typeof ConfirmModal>, 'open' | 'onCancel'> {
  readonly onCancel?: (() => void) | undefined;
}

/** One confirmation for all the questions of a screen. Each is answered once, and closes with its answer. */
export function useConfirm(): { readonly ask: (question: Question) => void; readonly dialog: ReactNode } {
  const { open, record: question, show, close } = useRecordSheet<Question>();
  const answerWith = (act: (() => void) | undefined) => () => {
    close();
    if (open) act?.();
  };
  return {
    ask: show,
    dialog: question && (
      <ConfirmModal
        {...question}
        open={open}
        onConfirm={answerWith(question.onConfirm)}
        onCancel={answerWith(question.onCancel)}
      />
    ),
  };
}
