import { type MouseEvent, type ReactNode, type TouchEvent, useEffect, useLayoutEffect, useRef } from 'react';
import { classNames } from '@/ui/classNames';
import { ignoreTaps } from '@/ui/dialogs/tapGuard';
import { Icon } from '@/ui/icons/Icon';
import { useMediaQuery } from '@/ui/layout/useWideLayout';
import { scrollBehavior } from '@/ui/styles/motion';
import './ConsoleLayout.css';
import '@/workouts/screen/WorkoutScreen.css';

const FOLD_TRAVEL_PX = 24;

/** A phone held sideways is wide as well, but too low for a panel beside the list. */
const SIDE_BY_SIDE = '(min-width: 861px) and (min-height: 481px)';

interface ConsoleLayoutProps {
  readonly panel: ReactNode;
  /** What the folded panel says. Without it the panel does not fold. */
  readonly peek: { readonly name: string; readonly subtitle: string } | null;
  readonly folded: boolean;
  readonly onFold: (folded: boolean) => void;
  /** While something is typed in the list, the keyboard needs the panel's room. */
  readonly panelHidden: boolean;
  /** Whenever this changes, the current card is brought into view. */
  readonly followKey: string;
  readonly children: ReactNode;
}

/** The list with the panel over its lower end, which folds away when the list is scrolled; side by side when wide. */
export function ConsoleLayout(props: ConsoleLayoutProps) {
  const { panel, peek, onFold, followKey, children } = props;
  const wide = useMediaQuery(SIDE_BY_SIDE);
  const folded = props.folded && peek !== null && !wide;
  const hidden = props.panelHidden && !wide;
  const scroller = useRef<HTMLDivElement>(null);
  const slot = useRef<HTMLDivElement>(null);
  const peekBar = useRef<HTMLButtonElement>(null);
  const touchY = useRef<number | null>(null);
  const focusInDock = useRef(false);

  useEffect(() => {
    const watcher = new ResizeObserver((entries) => {
      for (const { target, borderBoxSize } of entries) {
        const name = target === slot.current ? '--wt-panel-height' : '--wt-panel-peek-height';
        scroller.current?.style.setProperty(name, `${borderBoxSize[0]?.blockSize ?? 0}px`);
      }
    });
    for (const part of [slot.current, peekBar.current]) if (part) watcher.observe(part);
    return () => watcher.disconnect();
  }, []);

  useEffect(() => {
    if (folded) return;
    const follow = () =>
      scroller.current
        ?.querySelector('.wt-card--current')
        ?.scrollIntoView({ block: 'nearest', behavior: scrollBehavior() });
    // A frame later the panel's new height is known.
    let frame = requestAnimationFrame(() => {
      frame = requestAnimationFrame(follow);
    });
    return () => cancelAnimationFrame(frame);
  }, [followKey, folded]);

  useLayoutEffect(() => {
    if (focusInDock.current) (folded ? peekBar : slot).current?.focus({ preventScroll: true });
    focusInDock.current = false;
  }, [folded]);

  function fold(next: boolean) {
    if (wide || !peek || next === folded) return;
    focusInDock.current = (next ? slot : peekBar).current?.contains(document.activeElement) ?? false;
    onFold(next);
  }

  function onTouchStart({ target, touches }: TouchEvent) {
    // React also passes on the touches of dialogs. A thumb that slips while it holds a button folds nothing either.
    const inList = target instanceof Element && scroller.current?.contains(target);
    const onPanel = target instanceof Element && slot.current?.contains(target) && !target.closest('button, input');
    const panelScrolls = (slot.current?.scrollHeight ?? 0) > (slot.current?.clientHeight ?? 0);
    touchY.current = inList || (onPanel && !panelScrolls) ? (touches[0]?.clientY ?? null) : null;
  }

  function onTouchMove({ touches }: TouchEvent) {
    const y = touches[0]?.clientY;
    if (touchY.current !== null && y !== undefined && Math.abs(y - touchY.current) > FOLD_TRAVEL_PX) fold(true);
  }

  // A tap that brings something else under the finger must not log or delete a second set.
  function guardNextSet({ target, currentTarget: dock }: MouseEvent) {
    const shownSet = () => dock.querySelector('[data-set-key]')?.getAttribute('data-set-key');
    const before = shownSet();
    setTimeout(() => {
      const isGone = target instanceof Element && !target.isConnected;
      if (isGone || shownSet() !== before) ignoreTaps(dock);
    });
  }

  return (
    <div
      className={classNames('wt-live', folded && 'wt-live--folded', hidden && 'wt-live--no-panel')}
      onTouchStart={onTouchStart}
      onTouchMove={onTouchMove}
    >
      <div
        ref={scroller}
        className="wt-scroll wt-live__list"
        onWheel={({ deltaY, target }) =>
          deltaY !== 0 && target instanceof Node && scroller.current?.contains(target) && fold(true)
        }
      >
        {children}
      </div>
      <div className="wt-dock" inert={folded || hidden}>
        <div
          ref={slot}
          className="wt-dock__slot"
          tabIndex={-1}
          data-testid="wt-panel-slot"
          onClickCapture={guardNextSet}
        >
          {panel}
        </div>
      </div>
      <button
        ref={peekBar}
        type="button"
        className="wt-peek"
        aria-label="Показать пульт"
        hidden={!folded || hidden}
        data-testid="wt-panel-peek"
        onClick={() => fold(false)}
      >
        <span className="grow">
          <b className="truncate">{peek?.name}</b>
          {peek?.subtitle}
        </span>
        <Icon name="chevron" />
      </button>
    </div>
  );
}
