/*
 * Offers the effort of a set as a choice of three, beside optional buttons for a technique issue,
 * a timed set and a drop set. It holds no state: each tap is reported through a handler, and the
 * row looks different only once the parent passes the new value back.
 */
import type { Effort } from '@/model/records/workout';
import { SegmentedControl } from '@/ui/controls/SegmentedControl';
import { Icon } from '@/ui/icons/Icon';
import './EffortRow.css';

/**
 * The const assertion keeps the values as the literals 1, 2 and 3 instead of widening them to
 * number, so that they can be matched with Effort.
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
   * Has no visible effect unless onTechniqueIssue is given too, since the button that shows it is
   * then left out.
   */
  readonly techniqueIssue: boolean;
  /** Without a handler, its button is left out. */
  readonly onTechniqueIssue: ((marked: boolean) => void) | undefined;
  readonly timed: boolean;
  /**
   * Gets the state that is wanted, the opposite of timed, and not a bare signal to toggle.
   */
  readonly onTimed: ((timed: boolean) => void) | undefined;
  readonly onAddDrop: (() => void) | undefined;
}

/** How the set went, and what kind of set it was. */
export function EffortRow(props: EffortRowProps) {
  const { effort, onEffort, techniqueIssue, onTechniqueIssue, timed, onTimed, onAddDrop } = props;
  return (
    <div className="wt-effort">
      <SegmentedControl label="Усилие" className="grow" options={EFFORT_OPTIONS} value={effort} onChange={onEffort} />
      {onTechniqueIssue && (
        <button
          type="button"
          className="wt-effort__extra wt-effort__extra--issue"
          aria-label="Замечания по технике"
          aria-pressed={techniqueIssue}
          data-testid="wt-technique"
          onClick={() => onTechniqueIssue(!techniqueIssue)}
        >
          <Icon name="warning" size={16} />
          Техника
        </button>
      )}
      {onTimed && (
        <button
          type="button"
          className="wt-effort__extra"
          aria-pressed={timed}
          data-testid="wt-measure-time"
          onClick={() => onTimed(!timed)}
        >
          <Icon name="clock" size={16} />
          На время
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
