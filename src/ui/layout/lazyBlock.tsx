import type { ComponentType } from 'react';
import { lazyPart, useLazyPart } from '@/core/loading/lazyPart';
import { Button } from '@/ui/controls/Button';
import { Callout } from '@/ui/notices/Callout';
import { SkeletonBlock } from './SkeletonBlock';

/** A piece of a page whose code comes when it is first drawn. Until then a placeholder of this height stands there. */
export function lazyBlock<Props extends object>(importBlock: () => Promise<ComponentType<Props>>, height = 0) {
  const part = lazyPart(async () => ({ Block: await importBlock() }));
  function LazyBlock(props: Props) {
    const { value, failed, reload } = useLazyPart(part);
    if (value) return <value.Block {...props} />;
    if (!failed) return height > 0 ? <SkeletonBlock height={height} radius="var(--radius-lg)" /> : null;
    const retry = (
      <Button variant="ghost" size="sm" onClick={reload}>
        Повторить
      </Button>
    );
    return (
      <Callout tone="warning" action={retry}>
        Раздел не загрузился
      </Callout>
    );
  }
  return Object.assign(LazyBlock, { part });
}
