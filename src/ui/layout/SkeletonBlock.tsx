/*
 * Draws an empty span of the given size that screen readers skip, so any words about the wait must
 * come from around it.
 */
import { classNames } from '@/ui/classNames';
import './SkeletonBlock.css';

interface SkeletonBlockProps {
  /**
   * React turns a bare number into pixels; a string such as "55%" goes in as written.
   */
  readonly width?: number | string | undefined;
  readonly height?: number | string | undefined;
  readonly radius?: number | string | undefined;
  readonly className?: string | undefined;
}

/** Holds the place of something that is still loading. */
export function SkeletonBlock({ width, height = 16, radius, className }: SkeletonBlockProps) {
  return (
    <span
      className={classNames('skeleton-block', className)}
      style={{ width, height, borderRadius: radius }}
      aria-hidden="true"
    />
  );
}
