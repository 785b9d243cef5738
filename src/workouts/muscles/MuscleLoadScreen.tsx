/*
 * Shows the load of a whole workout muscle by muscle: figures and shares on top, then rows for the
 * primary, secondary and idle muscles. The load comes in ready-made; the screen only counts,
 * groups and words it, and keeps no state. Muscles without load are found by their absence from
 * `load`, and their row leads to the choice of an exercise through `onPick`.
 */
import type { ReactNode } from 'react';
import { countWithPlural } from '@/core/text/plural';
import { MuscleFigure } from '@/exercises/muscles/MuscleFigure';
import { groupMusclesByLoad, type LoadLevel, type MuscleLoad, unloadedMuscles } from '@/model/exercises/muscleLoad';
import { MUSCLES, type MuscleId, muscleGroupOf, muscleName } from '@/model/exercises/tables/muscleTable';
import { formatSetCount } from '@/model/workouts/sets/setTexts';
import { Badge } from '@/ui/controls/Badge';
import { Card } from '@/ui/controls/Card';
import { ListRow, RowChevron } from '@/ui/controls/ListRow';
import { WorkoutScreen, WorkoutScreenHead } from '@/workouts/screen/WorkoutScreen';
import { LEVEL_COLOURS, LEVEL_TITLES, LevelDot, LoadFigures, SHOWN_LEVELS, type ShownLevel } from './MuscleLoadCard';
import './MuscleLoadScreen.css';

const TITLE = 'Нагрузка на мышцы';
/**
 * Decides which side of the body a row's icon shows; any muscle not listed is shown from the
 * front.
 */
const SEEN_FROM_BEHIND: readonly MuscleId[] = ['traps', 'lats', 'triceps', 'lowerBack', 'glutes', 'hams', 'calves'];

interface MuscleLoadScreenProps {
  readonly load: MuscleLoad;
  readonly exerciseCount: number;
  /**
   * Passed in rather than added up from the rows: an exercise counts towards all its muscles, so a
   * sum over rows would count its sets more than once.
   */
  readonly totalSets: number;
  /**
   * The rows hold exercise ids, and this turns each into the name shown.
   */
  readonly exerciseName: (exerciseId: string) => string;
  /**
   * Gets the group of a muscle, not the id of the muscle itself.
   */
  readonly onPick: (muscleGroup: string) => void;
  readonly onClose: () => void;
}

export function MuscleLoadScreen(props: MuscleLoadScreenProps) {
  const { load, exerciseCount, totalSets, exerciseName, onPick, onClose } = props;
  const idle = unloadedMuscles(load);
  // Undefined when every muscle has some load, and then the idle section is left out. Otherwise
  // its row lists all idle muscles, but a tap picks the group of this first one.
  const [firstIdle] = idle;
  // A muscle missing from `load` counts as idle here. The count fills the bar as a share of all
  // muscles, so 5 out of 20 would give 25%, and a loaded level with a count of 0 gets no section
  // below.
  const countOf = (level: ShownLevel) => MUSCLES.filter(({ id }) => (load.get(id)?.level ?? 'idle') === level).length;
  return (
    <WorkoutScreen label={TITLE} testId="ml-screen" onClose={onClose}>
      <WorkoutScreenHead
        title={TITLE}
        subtitle={`${exerciseCount} упр. · ${formatSetCount(totalSets)} по плану`}
        backLabel="Назад"
        onBack={onClose}
      />
      <div className="wt-scroll">
        <div className="ml-top">
          <LoadFigures load={load} />
          <Card padding="sm" className="ml-shares">
            {SHOWN_LEVELS.map((level) => (
              <div key={level} className="ml-share">
                <LevelDot level={level} />
                <span className="grow">{level === 'secondary' ? 'Второстеп.' : LEVEL_TITLES[level]}</span>
                <b>{countOf(level)}</b>
                <span
                  className="ml-share__bar"
                  style={{ '--ink': LEVEL_COLOURS[level], '--filled': `${(countOf(level) / MUSCLES.length) * 100}%` }}
                />
              </div>
            ))}
            <p>
              {countWithPlural(load.size, 'группа', 'группы', 'групп')} мышц из {MUSCLES.length}
            </p>
          </Card>
        </div>
        <Card variant="flat-list">
          {(['primary', 'secondary'] as const).map(
            (level) =>
              countOf(level) > 0 && (
                <LevelSection key={level} level={level}>
                  {groupMusclesByLoad(load, level).map(({ muscles, sets, exerciseIds }) => (
                    <ListRow
                      key={muscles.join()}
                      data-testid="ml-row"
                      leading={<MuscleRowIcon muscles={muscles} level={level} />}
                    >
                      <span className="row">
                        <b className="grow">{muscleListText(muscles)}</b>
                        <Badge size="sm">{formatSetCount(sets)}</Badge>
                      </span>
                      <small className="ml-note">{exerciseIds.map(exerciseName).join(', ')}</small>
                    </ListRow>
                  ))}
                </LevelSection>
              ),
          )}
          {firstIdle && (
            <LevelSection level="idle">
              <ListRow
                data-testid="ml-pick"
                leading={<MuscleRowIcon muscles={idle} />}
                trailing={<RowChevron />}
                onClick={() => onPick(muscleGroupOf(firstIdle))}
              >
                <b>Подобрать упражнение</b>
                <small className="ml-note">{muscleListText(idle)}</small>
              </ListRow>
            </LevelSection>
          )}
        </Card>
        <p className="small muted">
          Подходы — из плана. Упражнение считается во все свои мышцы: жим лёжа — и в грудь, и в плечи.
        </p>
      </div>
    </WorkoutScreen>
  );
}

/**
 * The title takes its dot and wording from the same tables as the card's legend, so a level looks
 * alike in both places.
 */
function LevelSection({ level, children }: { readonly level: ShownLevel; readonly children: ReactNode }) {
  return (
    <section data-testid={`ml-section-${level}`}>
      <h2 className="ml-section__title">
        <LevelDot level={level} />
        {LEVEL_TITLES[level]}
      </h2>
      {children}
    </section>
  );
}

/**
 * Without `level`, as in the idle row, no muscle on the figure gets a level, and only the focus
 * tells where to look.
 */
function MuscleRowIcon({ muscles, level }: { readonly muscles: readonly MuscleId[]; readonly level?: LoadLevel }) {
  // The first muscle alone sets the side and the focus: a list that starts with `triceps` is seen
  // from behind, even if the others are on the front. An empty list gives the front with no focus.
  const [first] = muscles;
  return (
    <MuscleFigure
      className="ml-row-icon"
      view={first && SEEN_FROM_BEHIND.includes(first) ? 'back' : 'front'}
      focus={first}
      levelOf={(muscle) => (muscles.includes(muscle) ? level : undefined)}
    />
  );
}

function muscleListText(muscles: readonly MuscleId[]): string {
  // Only the first name keeps its capital, so that the list reads as one phrase: «Бицепс» and
  // «Грудь» would give «Бицепс, грудь». An empty list gives an empty text.
  return muscles.map((id, index) => (index === 0 ? muscleName(id) : muscleName(id).toLowerCase())).join(', ');
}
