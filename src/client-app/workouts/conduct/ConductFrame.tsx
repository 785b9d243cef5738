import type { ComponentProps, ReactNode } from 'react';
import { Icon } from '@/ui/icons/Icon';
import { ConsoleLayout } from '@/workouts/console/ConsoleLayout';
import { ProgressStrip, type StripPart } from '@/workouts/marking/ProgressStrip';
import { WorkoutScreen, WorkoutScreenHead } from '@/workouts/screen/WorkoutScreen';
import './ConductFrame.css';

interface ConductFrameProps extends ComponentProps<typeof ConsoleLayout> {
  readonly label: string;
  readonly testId: string;
  readonly head: ComponentProps<typeof WorkoutScreenHead>;
  readonly strip: readonly StripPart[];
  /** Failures. They stay in sight wherever the list is scrolled to. */
  readonly notices: ReactNode;
  readonly dialogs: ReactNode;
}

/** A client's live workout, laid out like the coach's console. */
export function ConductFrame({ label, testId, head, strip, notices, dialogs, ...layout }: ConductFrameProps) {
  return (
    <WorkoutScreen label={label} testId={testId} className="client-conduct" onClose={head.onBack}>
      <WorkoutScreenHead {...head} />
      <ProgressStrip parts={strip} />
      <div className="client-conduct__notices">{notices}</div>
      <ConsoleLayout {...layout} />
      {dialogs}
    </WorkoutScreen>
  );
}

interface FinishBlockProps {
  readonly text: string;
  readonly testId: string;
  readonly children: ReactNode;
}

/** Stands in the place of the set panel when no set is left to do. */
export function FinishBlock({ text, testId, children }: FinishBlockProps) {
  return (
    <section className="client-conduct__finish" data-testid={testId}>
      <p className="row">
        <Icon name="check" />
        <b>{text}</b>
      </p>
      {children}
    </section>
  );
}
