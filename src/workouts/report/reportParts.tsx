/*
 * Holds the display pieces that a workout report is put together from: titled sections, a row of
 * figures and a list of reminders with their status. They keep no state and draw just what their
 * props give them. Figures wraps several Figure elements, and the children of a Figure take an
 * extra such as a change badge.
 */
import type { ReactNode } from 'react';
import type { ReportReminder } from '@/model/workouts/session/sessionReport';
import { Badge } from '@/ui/controls/Badge';
import './reportParts.css';

/**
 * Badge props by reminder status, spread whole onto the badge, which is why the label is called
 * children. A status without an entry here would leave its badge without a label.
 */
const REMINDER_BADGES = {
  active: { children: 'активное', variant: 'warning' },
  acknowledged: { children: 'выполнено', variant: 'success' },
  deactivated: { children: 'деактивировано', variant: 'neutral' },
} as const;

interface ReportSectionProps {
  readonly title: string;
  readonly testId?: string | undefined;
  readonly children: ReactNode;
}

export function ReportSection({ title, testId, children }: ReportSectionProps) {
  return (
    <section className="stack stack--tight" data-testid={testId}>
      <h3 className="report-section__title">{title}</h3>
      {children}
    </section>
  );
}

/** The main numbers of a workout, side by side. */
export function Figures({ children }: { readonly children: ReactNode }) {
  return <div className="report-figures">{children}</div>;
}

interface FigureProps {
  readonly value: string | number;
  readonly unit?: string;
  readonly label: string;
  readonly children?: ReactNode;
}

/**
 * A missing or empty unit adds neither the small element nor the space before it.
 */
export function Figure({ value, unit, label, children }: FigureProps) {
  return (
    <p className="report-figure">
      <b>
        {value}
        {unit && <small> {unit}</small>}
      </b>
      <span>{label}</span>
      {children}
    </p>
  );
}

/**
 * Reminder ids serve as keys, so they must be unique within the list.
 */
export function ReminderStatusList({ reminders }: { readonly reminders: readonly ReportReminder[] }) {
  return (
    <ul className="stack stack--tight">
      {reminders.map(({ reminder, status }) => (
        <li key={reminder.id} className="row small">
          <span className="grow">{reminder.text}</span>
          <Badge size="sm" {...REMINDER_BADGES[status]} />
        </li>
      ))}
    </ul>
  );
}
