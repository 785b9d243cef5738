/*
 * Gives the steps of a workout a common frame: a full-screen dialog and a head with a back button,
 * title and subtitle. The two are not linked, so a caller whose back button should close the
 * screen passes its callback to both, as onClose and as onBack.
 */
import type { ReactNode } from 'react';
import { classNames } from '@/ui/classNames';
import { IconButton } from '@/ui/controls/IconButton';
import { phrase } from '@/ui/controls/Phrase';
import { FullScreenDialog } from '@/ui/dialogs/FullScreenDialog';
import { leaveByButton } from '@/ui/dialogs/leaveGuard';
import { Icon } from '@/ui/icons/Icon';
import './WorkoutScreen.css';

interface WorkoutScreenProps {
  readonly label: string;
  readonly testId: string;
  readonly className?: string | undefined;
  readonly onClose: () => void;
  /** Usually a head, a block of the class `wt-scroll` and one of the class `wt-footer`. */
  readonly children: ReactNode;
}

/** One step of a workout, over the whole screen. */
export function WorkoutScreen({ className, ...dialog }: WorkoutScreenProps) {
  // className is taken out of the spread so that it joins 'wt-screen' and does not replace it; the
  // other props, children included, go to the dialog as they are.
  return <FullScreenDialog {...dialog} className={classNames('wt-screen', className)} />;
}

interface WorkoutScreenHeadProps {
  readonly title: string;
  readonly subtitle: string;
  readonly subtitleTestId?: string;
  readonly backLabel?: string;
  readonly onBack: () => void;
  readonly action?: ReactNode;
}

/**
 * The back button hands onBack and its own element to leaveByButton, and a direct call would
 * bypass that step. Without an action an empty span fills the slot; ?? replaces just null and
 * undefined, so an action of false leaves the slot with no element.
 */
export function WorkoutScreenHead(props: WorkoutScreenHeadProps) {
  const { title, subtitle, subtitleTestId, backLabel = 'Закрыть', onBack, action } = props;
  return (
    <div className="wt-head">
      <IconButton aria-label={backLabel} onClick={({ currentTarget }) => leaveByButton(onBack, currentTarget)}>
        <Icon name="back" />
      </IconButton>
      <div className="wt-head__text">
        <h1 className="truncate">{title}</h1>
        <p className="truncate" data-testid={subtitleTestId}>
          {phrase(subtitle)}
        </p>
      </div>
      {action ?? <span className="wt-head__balance" />}
    </div>
  );
}
