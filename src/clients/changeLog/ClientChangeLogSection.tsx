import { useState } from 'react';
import { CardSection } from '@/clients/card/CardSection';
import { changeLogCardItem, changeLogMetaLine } from '@/model/changeLog/changeLogItems';
import type { Client } from '@/model/records/client';
import { useChangeLogPages } from '@/persistence/services/useChangeLogPages';
import { useAppActions } from '@/state/store/storeHooks';
import { ChangeLogList } from './ChangeLogList';

const TEXTS = {
  loading: 'Загружаем историю…',
  failed: 'Не удалось загрузить историю — проверьте связь.',
  empty: 'Изменений пока нет.',
};

/** Asks the server only once it is unfolded. */
export function ClientChangeLogSection({ client }: { readonly client: Client }) {
  const { loadClientChangeLog } = useAppActions();
  const [open, setOpen] = useState(false);
  const pages = useChangeLogPages(async (beforeId) => (await loadClientChangeLog?.(client.id, beforeId)) ?? []);
  if (!loadClientChangeLog) return null;

  function onToggle() {
    if (!open && !pages.entries) void pages.loadMore();
    setOpen(!open);
  }

  return (
    <CardSection
      icon="clock"
      title="История изменений"
      padded
      testId="client-change-log"
      fold={{ open, onToggle, testId: 'client-change-log-toggle' }}
    >
      <ChangeLogList pages={pages} texts={TEXTS} testId="client-change-log">
        {(entry) => {
          const item = changeLogCardItem(entry);
          return (
            <>
              {item.text}
              <span className="small muted">{changeLogMetaLine(item)}</span>
            </>
          );
        }}
      </ChangeLogList>
    </CardSection>
  );
}
