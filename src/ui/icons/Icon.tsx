/*
 * Draws one icon of the set as an inline SVG, a square of the given size. It takes the colour of
 * the text around it and is hidden from screen readers, so a button with nothing else inside needs
 * its own label.
 */
import { classNames } from '@/ui/classNames';
import { type IconName, iconSet, iconTokens } from './iconSet';

interface IconProps {
  readonly name: IconName;
  readonly size?: number | undefined;
  readonly className?: string | undefined;
}

export function Icon({ name, size = iconTokens.sizes.default, className }: IconProps) {
  return (
    <svg
      className={classNames('icon', className)}
      width={size}
      height={size}
      viewBox={iconTokens.viewBox}
      fill="none"
      stroke="currentColor"
      strokeWidth={iconTokens.strokeWidth}
      strokeLinecap={iconTokens.linecap}
      strokeLinejoin={iconTokens.linejoin}
      aria-hidden="true"
      focusable="false"
      data-icon={name}
    >
      <path d={iconSet[name].path} />
    </svg>
  );
}
