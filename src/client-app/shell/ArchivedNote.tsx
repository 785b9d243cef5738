/** To a client whose card the coach has archived, in the place of what he could otherwise do. */
export function ArchivedNote({ testId }: { readonly testId: string }) {
  return (
    <p className="muted" data-testid={testId}>
      Запись закрыта: тренер перенёс вашу карточку в архив. Напишите ему, если хотите вернуться.
    </p>
  );
}
