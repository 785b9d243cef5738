/*
 * Shows up to two notices from the draft's state: one when the copy on the device failed, one when
 * the server lacks the latest marks. They are independent, so both can stand at once.
 */
import { Button } from '@/ui/controls/Button';
import { Callout } from '@/ui/notices/Callout';
import type { DraftState } from './draftKeeper';

/**
 * Has a text for each `problem` of the draft except null; a new kind of problem needs an entry
 * here.
 */
const PROBLEM_TEXTS = {
  restored: 'Восстановлены отметки на этом устройстве. Нажмите «Повторить», чтобы отправить их тренеру.',
  refused: 'Тренер закрыл составление тренировок — отметки больше не сохраняются.',
  failed: 'Отметки ещё не дошли до тренера. Не закрывайте тренировку, пока нет связи.',
};

/** Says where the latest marks are not kept yet. */
export function DraftNotices({ draft, onRetry }: { readonly draft: DraftState; readonly onRetry: () => void }) {
  // `problem` is cleared only after a successful write, so during a retry its notice stays, and
  // `saving` disables the button meanwhile.
  const { localCopyFailed, problem, saving } = draft;
  return (
    <>
      {localCopyFailed && (
        <Callout tone="danger" testId="own-conduct-local-error">
          Не удалось сохранить копию на устройстве. Не закрывайте приложение, пока отметки не отправятся. Проверьте
          свободное место.
        </Callout>
      )}
      {problem && (
        <Callout
          tone={problem === 'restored' ? 'warning' : 'danger'}
          testId="own-conduct-error"
          action={
            <Button variant="link" disabled={saving} onClick={() => onRetry()}>
              Повторить
            </Button>
          }
        >
          {PROBLEM_TEXTS[problem]}
        </Callout>
      )}
    </>
  );
}
