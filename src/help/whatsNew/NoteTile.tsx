/*
 * Draws an icon on a tile and hands the tone to the styles as data-tone.
 */
import { Icon } from '@/ui/icons/Icon';
import type { IconName } from '@/ui/icons/iconSet';
import './NoteTile.css';

/**
 * Tones run from 0 to 5, as remainders of this count.
 */
export const TONE_COUNT = 6;

interface NoteTileProps {
  readonly icon: IconName;
  readonly tone: number;
  /** Of the icon; the tile grows with it. */
  readonly size: number;
}

export function NoteTile({ icon, tone, size }: NoteTileProps) {
  return (
    <span className="note-tile" data-tone={tone}>
      <Icon name={icon} size={size} />
    </span>
  );
}
