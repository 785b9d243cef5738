import type { ComponentProps } from 'react';
import { Icon } from '@/ui/icons/Icon';
import './AddFab.css';

/** The floating button that adds to a list. */
export function AddFab(props: Omit<ComponentProps<'button'>, 'children' | 'className'>) {
  return (
    <button type="button" className="fab" aria-label="Добавить" {...props}>
      <Icon name="plus" />
    </button>
  );
}
