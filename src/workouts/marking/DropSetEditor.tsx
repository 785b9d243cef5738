/*
 * Edits the drops that follow a main set: a row of steppers for each, a button that appends one
 * and a button that takes off the last. It keeps no copy of the list. Each edit goes to the caller
 * as a function from the old list to the new one, and the rows change when new drops are passed
 * in.
 */
import { useState } from 'react';
import { defined } from '@/core/fields';
import type { DropSet } from '@/model/records/setPlan';
import { suggestDropSet } from '@/model/workouts/sets/planEdits';
import { Button } from '@/ui/controls/Button';
import { Icon } from '@/ui/icons/Icon';
import { RepsStepper, stepperTestIds, WeightStepper } from './setSteppers';
import './DropSetEditor.css';

/**
 * Limits the add button alone. A longer list that is passed in is still shown in full.
 */
const MOST_DROPS = 3;

interface DropSetEditorProps {
  /** The set that the drops continue. */
  readonly main: DropSet;
  readonly drops: readonly DropSet[];
  /**
   * The update must be applied to the newest list. That way two quick taps add two drops, even if
   * the second comes before a new render.
   */
  readonly onChange: (update: (drops: readonly DropSet[]) => readonly DropSet[]) => void;
  /**
   * The rows share their test ids, so a test tells them apart by position.
   */
  readonly testIdPrefix: string;
}

export function DropSetEditor({ main, drops, onChange, testIdPrefix: prefix }: DropSetEditorProps) {
  const [hasAdded, setHasAdded] = useState(false);
  // The drop is found by its position, as it has no id. The other drops stay the same objects.
  const change = (index: number, update: (drop: DropSet) => DropSet) =>
    onChange((list) => list.map((drop, position) => (position === index ? update(drop) : drop)));
  // The index can serve as the row key because drops are added and removed only at the end here,
  // so the rows before keep their places.
  return (
    <div className="wt-drops" data-testid={`${prefix}s`}>
      {drops.length > 0 && <span className="wt-drops__label">Дроп-сет</span>}
      {drops.map((drop, index) => (
        <div key={index} className="wt-drops__row" data-testid={`${prefix}-row`}>
          <span aria-hidden="true">↘</span>
          <WeightStepper
            compact
            label={`Вес сброса ${index + 1}, кг`}
            value={drop.weight}
            onChange={(update) => change(index, ({ reps, weight }) => defined({ reps, weight: update(weight) }))}
            testIds={stepperTestIds(`${prefix}-weight`)}
          />
          <RepsStepper
            compact
            label={`Повторы сброса ${index + 1}`}
            value={drop.reps}
            onChange={(update) => change(index, (old) => ({ ...old, reps: update(old.reps) }))}
            testIds={stepperTestIds(`${prefix}-reps`)}
          />
        </div>
      ))}
      <div className="wt-drops__actions">
        {drops.length < MOST_DROPS && (
          <Button
            variant="ghost"
            size="sm"
            data-testid={`${prefix}-add`}
            // It stays under the finger. Before the first tap on it, it may have come there with the sheet.
            data-quick-taps={hasAdded || undefined}
            onClick={() => {
              setHasAdded(true);
              // Each suggestion builds on the set just before it: the first drop on the main set,
              // the second on the first drop, with whatever weight the coach has given that one by
              // then.
              onChange((list) => [...list, suggestDropSet(list.at(-1) ?? main)]);
            }}
          >
            <Icon name="plus" size={16} />
            {drops.length === 0 ? 'Дроп-сет' : 'Ещё сброс'}
          </Button>
        )}
        {drops.length > 0 && (
          <Button
            variant="ghost"
            size="sm"
            className="wt-drops__remove"
            data-testid={`${prefix}-remove`}
            onClick={() => onChange((list) => list.slice(0, -1))}
          >
            Убрать сброс
          </Button>
        )}
      </div>
    </div>
  );
}
