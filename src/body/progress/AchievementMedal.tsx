/*
 * Draws a round medal in SVG: a track, an arc over it for the progress, and an icon or short text
 * in the middle. All its measures derive from size, so it scales as a whole. It is hidden from
 * screen readers, so the caller has to put the achievement into words.
 */
import { clamp } from '@/core/arithmetic';
import { classNames } from '@/ui/classNames';
import { Icon } from '@/ui/icons/Icon';
import type { IconName } from '@/ui/icons/iconSet';
import './AchievementMedal.css';

interface AchievementMedalProps {
  readonly earned: boolean;
  /** Shown when there is no icon. */
  readonly badge: string;
  readonly icon: IconName | null | undefined;
  /** From 0 to 1: how much of the ring is closed. */
  readonly progress?: number | undefined;
  readonly size?: number | undefined;
}

export function AchievementMedal({ earned, badge, icon, progress = 0, size = 56 }: AchievementMedalProps) {
  // The default size of 56 gives 4; small medals keep at least 3.
  const strokeWidth = Math.max(3, Math.round(size / 15));
  const centre = size / 2;
  // The radius leaves room for half the stroke and one unit more: at size 56 it is 25, so the
  // stroke's outer edge is 27 from the centre, within the 28 available.
  const ring = { cx: centre, cy: centre, r: (size - strokeWidth) / 2 - 1, strokeWidth };
  // An earned medal is closed whatever the progress says. With pathLength 1 the value serves
  // directly as the dash length: 0.25 draws a quarter, starting from the top because of the
  // rotation.
  const closed = earned ? 1 : clamp(progress, 0, 1);
  return (
    <span
      className={classNames('xp-medal', earned && 'xp-medal--earned')}
      style={{ width: size, height: size }}
      aria-hidden="true"
    >
      <svg className="xp-medal__ring" viewBox={`0 0 ${size} ${size}`} aria-hidden="true">
        <circle className="xp-medal__track" {...ring} />
        {closed > 0 && (
          <circle
            className="xp-medal__value"
            {...ring}
            pathLength={1}
            strokeDasharray={`${closed} 1`}
            transform={`rotate(-90 ${centre} ${centre})`}
          />
        )}
      </svg>
      <span
        className="xp-medal__face"
        style={{ inset: strokeWidth * 1.5 + 1, fontSize: Math.round(size * (badge.length > 2 ? 0.27 : 0.33)) }}
      >
        {icon ? <Icon name={icon} size={Math.max(16, Math.round(size * 0.4))} /> : badge}
      </span>
    </span>
  );
}
