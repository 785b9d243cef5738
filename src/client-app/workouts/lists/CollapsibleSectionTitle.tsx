/*
 * A section heading that is itself the fold button; it keeps no state, so the parent has to flip
 * open in onToggle.
 */
import { RowChevron } from '@/ui/controls/ListRow';
import './CollapsibleSectionTitle.css';

interface CollapsibleSectionTitleProps {
  readonly title: string;
  /**
   * Three gives the title followed by «· 3», zero the title alone.
   */
  readonly count: number;
  readonly open: boolean;
  readonly id?: string;
  readonly testId: string;
  readonly onToggle: () => void;
}

export function CollapsibleSectionTitle({ title, count, open, id, testId, onToggle }: CollapsibleSectionTitleProps) {
  return (
    <h2 id={id} className="section-title collapsible-title">
      <button type="button" aria-expanded={open} data-testid={testId} onClick={() => onToggle()}>
        {count > 0 ? `${title} · ${count}` : title}
        <RowChevron open={open} />
      </button>
    </h2>
  );
}
