/*
 * Wraps a dialog whose code is loaded apart from the page. Nothing is drawn until it has come; a
 * failed load shows a notice and closes the dialog.
 */
import { type ComponentType, useEffect, useEffectEvent } from 'react';
import { lazyPart, preloadWhenIdle, useLazyPart } from '@/core/loading/lazyPart';
import { useToast } from '@/ui/notices/ToastProvider';

interface SheetProps {
  readonly open: boolean;
  readonly onClose: () => void;
}

/**
 * A dialog whose code comes while the page is idle, or when it is opened:
 * `const PaymentSheet = lazySheet(async () => (await import(…)).PaymentSheet)`.
 */
export function lazySheet<Props extends SheetProps>(importSheet: () => Promise<ComponentType<Props>>) {
  const part = lazyPart(async () => ({ Sheet: await importSheet() }));
  // Call `lazySheet` outside components: each call makes a new component type, which React would
  // mount afresh.
  return function LazySheet(props: Props) {
    const { showToast } = useToast();
    const { value, failed, reload } = useLazyPart(part, props.open);
    const giveUp = useEffectEvent(() => {
      showToast('Не удалось открыть. Проверьте связь и попробуйте ещё раз.', 'error');
      // Otherwise the parent would hold a dialog open that isn't there.
      props.onClose();
      reload();
    });
    useEffect(() => preloadWhenIdle(part), []);
    useEffect(() => {
      if (failed) giveUp();
    }, [failed]);
    return value ? <value.Sheet {...props} /> : null;
  };
}
