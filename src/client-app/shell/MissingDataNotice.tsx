/*
 * Shows a warning with a button that runs `onRefresh` through `useSaving` and is disabled while
 * that runs. It has no way to be dismissed: the shell mounts it as long as `data.missing` has
 * entries.
 */
import { Button } from '@/ui/controls/Button';
import { useSaving } from '@/ui/forms/useSaving';
import { Callout } from '@/ui/notices/Callout';
import './MissingDataNotice.css';

/** Stands above every screen while a part of the client's data has never arrived. */
export function MissingDataNotice({ onRefresh }: { readonly onRefresh: () => Promise<unknown> }) {
  const { saving, save } = useSaving();
  const retry = (
    <Button variant="link" disabled={saving} onClick={() => save(onRefresh)}>
      {saving ? 'Загружаем…' : 'Повторить'}
    </Button>
  );
  return (
    <div className="missing-data">
      <Callout tone="warning" action={retry} testId="client-missing-data">
        Часть данных не загрузилась: остаток и баланс могут быть неточными.
      </Callout>
    </div>
  );
}
