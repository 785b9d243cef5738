import type { ComponentProps } from 'react';
import { FormFooter } from '@/ui/forms/FormFooter';
import { Icon } from '@/ui/icons/Icon';
import './AddFab.css';

/** The round button that adds to a list. The list ends above it, so that it never lies on what a row has at its end. */
export function AddFab(props: Omit<ComponentProps<'button'>, 'children' | 'className'>) {
  return (
    <FormFooter>
      <button type="button" className="fab" aria-label="Добавить" {...props}>
        <Icon name="plus" />
      </button>
    </FormFooter>
  );
}
