/*
 * Edits the library's query through a text field, filter chips and two bottom sheets, one for
 * equipment and difficulty, one for muscles. The query itself lives with the parent; what is kept
 * here is only which sheet is open. Changes go out as small patches through `refine`, or through
 * `chooseChip` and `chooseMuscle`. Apart from that, a scroll listener marks the bar while it is
 * stuck to the top.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { DifficultyOptions } from '@/exercises/media/DifficultyBars';
import { MusclePicker } from '@/exercises/muscles/MusclePicker';
import { EquipmentFilterSelect } from '@/exercises/picker/EquipmentFilterSelect';
import { ExerciseFilterChips } from '@/exercises/picker/ExerciseFilterChips';
import { FilterButton } from '@/exercises/picker/FilterButton';
import type { useExerciseQuery } from '@/exercises/picker/useExerciseQuery';
import { exercisesForMuscle, visibleExercises } from '@/model/exercises/exerciseSearch';
import { muscleName } from '@/model/exercises/tables/muscleTable';
import type { Exercise } from '@/model/records/exercise';
import { Button } from '@/ui/controls/Button';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';
import { SearchField } from '@/ui/forms/SearchField';
import './LibrarySearchBar.css';

/**
 * Takes its shape from the query hook, whose result the page spreads into the props. A change to
 * what the hook returns reaches this component at once.
 */
interface LibrarySearchBarProps extends ReturnType<typeof useExerciseQuery> {
  readonly exercises: readonly Exercise[];
}

/** The search field, the chips, and the two sheets that narrow the library further. */
export function LibrarySearchBar({ exercises, query, refine, chooseChip, chooseMuscle }: LibrarySearchBarProps) {
  // One value for both sheets, so they can't be open together.
  const [sheet, setSheet] = useState<'filters' | 'muscles' | null>(null);
  const showMuscles = useCallback(() => setSheet('muscles'), []);
  const bar = useStuckMark();
  // The equipment choice and the muscle count leave hidden exercises out. The chips get the full
  // list instead, since they also offer the hidden ones.
  const visible = visibleExercises(exercises);
  const { levels, equipment, muscle } = query;
  // Counts just what the filter sheet can reset: two levels and one piece of equipment give 3. The
  // muscle and the chip show their state in the chip line and aren't counted.
  const filterCount = levels.length + (equipment ? 1 : 0);
  return (
    <div ref={bar} className="library-search stack stack--tight" data-testid="ex-search-bar">
      <div className="library-search__line row">
        <SearchField
          className="grow"
          placeholder="Поиск"
          aria-label="Поиск упражнения"
          value={query.text}
          onChange={(text) => refine({ text })}
        />
        <FilterButton
          count={filterCount}
          aria-label="Оборудование и сложность"
          data-testid="ex-filter-btn"
          onClick={() => setSheet('filters')}
        />
      </div>
      <ExerciseFilterChips
        exercises={exercises}
        value={query.chip}
        onChange={chooseChip}
        muscleLabel={muscle && muscleName(muscle)}
        onMuscle={showMuscles}
        withHidden
        testId="ex-chips"
      />

      <BottomSheet open={sheet === 'filters'} title="Оборудование и сложность" onClose={() => setSheet(null)}>
        <div className="library-filters stack">
          <EquipmentFilterSelect
            exercises={visible}
            testId="ex-filter-equipment"
            value={equipment}
            onChange={(name) => refine({ equipment: name })}
          />
          <DifficultyOptions
            chosen={levels}
            onPress={(level) =>
              refine({
                levels: levels.includes(level) ? levels.filter((other) => other !== level) : [...levels, level],
              })
            }
          />
          {filterCount > 0 && (
            <Button variant="secondary" onClick={() => refine({ levels: [], equipment: '' })}>
              Сбросить
            </Button>
          )}
        </div>
      </BottomSheet>
      <BottomSheet open={sheet === 'muscles'} title="Упражнения на мышцу" onClose={() => setSheet(null)}>
        <MusclePicker
          selected={muscle}
          found={muscle ? exercisesForMuscle(visible, muscle).length : 0}
          onChange={(chosen) => {
            // Choosing a muscle closes the sheet and reveals the results. Clearing the choice
            // leaves it open, so another muscle can be picked.
            chooseMuscle(chosen);
            if (chosen) setSheet(null);
          }}
        />
      </BottomSheet>
    </div>
  );
}

/** Gives the element `data-stuck` while it sticks to the top of the screen. */
function useStuckMark() {
  // The mark is written straight to the element instead of into state, so scrolling doesn't render
  // the bar and its chips again.
  const element = useRef<HTMLDivElement>(null);
  useEffect(() => {
    function mark() {
      const bar = element.current;
      if (!bar) return;
      // Read from the computed style on each call, so a `top` that differs between screen widths
      // needs no second constant here.
      const offset = Number.parseFloat(getComputedStyle(bar).top);
      // A stuck bar rests at its CSS `top`. The extra pixel allows for fractional positions: with
      // a `top` of 8px, the bar counts as stuck at 8.4 and no longer at 9.5.
      bar.toggleAttribute('data-stuck', bar.getBoundingClientRect().top <= offset + 1);
    }
    // Passive, because the handler never cancels the scroll, and the browser needn't wait for it.
    window.addEventListener('scroll', mark, { passive: true });
    return () => window.removeEventListener('scroll', mark);
  }, []);
  return element;
}
