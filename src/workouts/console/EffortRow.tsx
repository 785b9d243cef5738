/*
 * Renders the row in which the effort of a set is chosen, with up to two extra buttons beside the
 * choice. It keeps no state: the shown values come in as props and each press goes out through a
 * handler, so the row changes only when its parent passes new props.
 */
import type { Effort } from '@/model/records/workout';
import { SegmentedControl } from '@/ui/controls/SegmentedControl';
import { Icon } from '@/ui/icons/Icon';
import './EffortRow.css';

/**
 * The const assertion keeps the values as the literals 1, 2 and 3 instead of widening them to
 * number, so a choice stays as narrow as the options.
 */
const EFFORT_OPTIONS = [
  { value: 1, label: 'Легко', testId: 'wt-effort-1' },
  { value: 2, label: 'Рабочее', testId: 'wt-effort-2' },
  { value: 3, label: 'Предел', testId: 'wt-effort-3' },
] as const;

interface EffortRowProps {
  readonly effort: Effort;
  readonly onEffort: (effort: Effort) => void;
  /**
   * A press reports the opposite of this value: while it is false, the handler gets true.
   */
  readonly techniqueIssue: boolean;
  /** Without a handler, its button is left out. */
  readonly onTechniqueIssue: ((marked: boolean) => void) | undefined;
  /**
   * Undefined leaves out the drop set button in the same way.
   */
  readonly onAddDrop: (() => void) | undefined;
}

/** How the set went. */
export function EffortRow({ effort, onEffort, techniqueIssue, onTechniqueIssue, onAddDrop }: EffortRowProps) {
  return (
    <div className="wt-effort">
      <SegmentedControl label="Усилие" className="grow" options={EFFORT_OPTIONS} value={effort} onChange={onEffort} />
      {onTechniqueIssue && (
        <button
          type="button"
          className="wt-effort__extra"
          aria-label="Замечания по технике"
          aria-pressed={techniqueIssue}
          data-testid="wt-technique"
          onClick={() => onTechniqueIssue(!techniqueIssue)}
        >
          <Icon name="warning" size={16} />
          Техника
        </button>
      )}
      {onAddDrop && (
        <button type="button" className="wt-effort__extra" data-testid="wt-panel-drop-add" onClick={onAddDrop}>
          <Icon name="plus" size={16} />
          Дроп-сет
        </button>
      )}
    </div>
  );
}
