import { type ComponentProps, useEffect, useRef } from 'react';
import { classNames } from '@/ui/classNames';
import { Icon } from '@/ui/icons/Icon';
import { isTopBackLayer } from './backHistory';
import { watchEdgeSwipe } from './edgeSwipe';
import { leaveByButton } from './leaveGuard';
import { showPassedHeading } from './passedHeading';
import { useBackLayer } from './useBackGesture';
import './BackButton.css';

const SCROLLED_PX = 4;
/** From the button's top to the lower edge of the bar behind it. */
const BAR_PX = 52;
/** Where several pages share a title, the lead names the page. */
const PAGE_HEADINGS = 'h1, .section-head--lead > h2';

interface BackButtonProps extends Omit<ComponentProps<'button'>, 'ref' | 'children'> {
  /** Where back leads, for a screen reader. */
  readonly to?: string | undefined;
}

/** Floats at the top of a sub-screen, before its `PageHeader`. The back gesture and a swipe from the edge press it. */
export function BackButton({ to, className, onClick, ...rest }: BackButtonProps) {
  const anchor = useRef<HTMLDivElement>(null);
  const button = useRef<HTMLButtonElement>(null);
  const order = useBackLayer(true, () => button.current?.click());

  // A sub-screen may lie over another one that has its own button: a swipe leaves only the upper.
  useEffect(() => watchEdgeSwipe(() => isTopBackLayer(order) && button.current?.click()), [order]);

  useEffect(() => {
    const mark = () => anchor.current && markScrolled(anchor.current);
    mark();
    window.addEventListener('scroll', mark, { passive: true });
    return () => window.removeEventListener('scroll', mark);
  }, []);

  return (
    <div ref={anchor} className="back-anchor">
      <button
        ref={button}
        type="button"
        className={classNames('back-btn', className)}
        aria-label={to ? `Назад: ${to}` : 'Назад'}
        onClick={(event) => leaveByButton(() => onClick?.(event), event.currentTarget)}
        {...rest}
      >
        <Icon name="screenBack" size={20} />
      </button>
    </div>
  );
}

/** The bar says which page it stands on as soon as the page's own heading has gone under it. */
function markScrolled(anchor: HTMLElement): void {
  anchor.toggleAttribute('data-scrolled', hasContentUnder(anchor));
  const headings = anchor.parentElement?.querySelectorAll(PAGE_HEADINGS) ?? [];
  showPassedHeading(anchor, headings, anchor.getBoundingClientRect().top + BAR_PX);
}

function hasContentUnder(anchor: Element): boolean {
  const next = anchor.nextElementSibling;
  const content = next?.firstElementChild ?? next;
  return content !== null && anchor.getBoundingClientRect().top - content.getBoundingClientRect().top > SCROLLED_PX;
}
