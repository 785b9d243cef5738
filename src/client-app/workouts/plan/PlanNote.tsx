import './PlanNote.css';

interface PlanNoteProps {
  readonly note: string;
  readonly testId?: string | undefined;
}

/** What the coach has written about an exercise in his program. */
export function PlanNote({ note, testId }: PlanNoteProps) {
  return note.trim() ? (
    <p className="plan-note" data-testid={testId}>
      {note}
    </p>
  ) : null;
}
