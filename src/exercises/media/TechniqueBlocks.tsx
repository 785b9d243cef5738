/*
 * Gives the parts under an exercise's media one common look, a label with content below it, and
 * builds on that the note for an exercise that nothing explains.
 */
import type { ReactNode } from 'react';
import './TechniqueBlocks.css';

interface TechniqueBlockProps {
  readonly label: string;
  readonly testId?: string | undefined;
  readonly children: ReactNode;
}

/** One labelled part of what stands under an exercise's media. */
export function TechniqueBlock({ label, testId, children }: TechniqueBlockProps) {
  return (
    <div className="technique-block" data-testid={testId}>
      <span className="technique-block__label">{label}</span>
      {children}
    </div>
  );
}

/**
 * Only chooses the words: the caller decides whether an explanation is missing. The coach reads
 * what to add, the client is told to ask the coach.
 */
export function TechniqueMissingNote({ viewer }: { readonly viewer: 'coach' | 'client' }) {
  return (
    <TechniqueBlock label="Как выполнять" testId="technique-unexplained">
      <p className="muted">
        {viewer === 'coach'
          ? 'Описания нет — клиент не увидит, как делать. Добавьте описание, фото или видео в карточке упражнения.'
          : 'Тренер ещё не добавил описание. Спросите его — он объяснит и покажет на тренировке.'}
      </p>
    </TechniqueBlock>
  );
}
