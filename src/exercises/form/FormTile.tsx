import type { ComponentProps, ReactNode } from 'react';
import { classNames } from '@/ui/classNames';
import { ToggleOption } from '@/ui/controls/ToggleOption';
import './FormTile.css';

interface FormTileProps extends ComponentProps<typeof ToggleOption> {
  readonly icon: ReactNode;
  /** Marks a tile behind which something has been entered. */
  readonly filled?: boolean | undefined;
}

/** An icon over a word. Tiles stand four in a line, in a `.form-tiles`. */
export function FormTile({ icon, filled, children, ...rest }: FormTileProps) {
  return (
    <ToggleOption className={classNames('form-tile', filled && 'is-filled')} {...rest}>
      {icon}
      {children}
      {filled && <span className="visually-hidden">, заполнено</span>}
    </ToggleOption>
  );
}
