import type { ReactNode } from 'react';
import { Icon } from '@/ui/icons/Icon';
import type { IconName } from '@/ui/icons/iconSet';
import { Badge } from './Badge';

/** Each tone is drawn in the theme's nearest colour, so that it keeps its contrast on every theme. */
const TONE_VARIANTS = {
  violet: 'accent',
  blue: 'info',
  green: 'success',
  gold: 'warning',
  pink: 'danger',
  grey: 'neutral',
} as const;

type PairTagTone = keyof typeof TONE_VARIANTS;

interface PairTagProps {
  readonly tone: PairTagTone;
  readonly icon?: IconName | undefined;
  readonly testId?: string | undefined;
  readonly children: ReactNode;
}

/** A small toned pill with an icon: one fact about an offer or a bonus. */
export function PairTag({ tone, icon, testId, children }: PairTagProps) {
  return (
    <Badge variant={TONE_VARIANTS[tone]} className="badge--wrapping" testId={testId}>
      {icon && <Icon name={icon} size={14} />}
      <span>{children}</span>
    </Badge>
  );
}
