import type { ComponentProps } from 'react';
import { classNames } from '@/ui/classNames';
import { IconButton } from '@/ui/controls/IconButton';
import { Icon } from '@/ui/icons/Icon';
import './FilterButton.css';

/** Stands beside a search field, and says how many filters are set. */
export function FilterButton({ count, ...rest }: ComponentProps<typeof IconButton> & { readonly count: number }) {
  return (
    <IconButton className={classNames('filter-button', count > 0 && 'is-active')} {...rest}>
      <Icon name="filter" size={20} />
      {count > 0 && <span className="filter-button__count">{count}</span>}
    </IconButton>
  );
}
