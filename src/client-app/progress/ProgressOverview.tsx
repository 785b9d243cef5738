/*
 * Draws the landing page of the progress tab: a header with the first date and workout count,
 * three section cards with a short figure each, and the exercises grouped by muscle. It computes
 * only small texts from the props and reports presses upwards, leaving navigation to the parent.
 * There are two separate empty states, one for no workouts and another for workouts without
 * recorded sets.
 */
import { ExerciseProgressRow } from '@/body/progress/ExerciseProgressRow';
import { sumOf } from '@/core/arithmetic';
import { formatPastDate } from '@/core/dates/dateTexts';
import { formatTrainingCount } from '@/core/text/plural';
import type { Achievement } from '@/model/achievements/achievementRules';
import { earnedCountText, weekStreakText } from '@/model/client-app/progressTexts';
import type { ExerciseProgress } from '@/model/progress/exerciseProgress';
import { groupProgressByMuscle } from '@/model/progress/progressLists';
import type { ProgressSummary } from '@/model/progress/progressSummary';
import type { Exercise } from '@/model/records/exercise';
import type { LocalDate } from '@/model/records/values';
import { Card } from '@/ui/controls/Card';
import { RowChevron } from '@/ui/controls/ListRow';
import { ClauseDot } from '@/ui/controls/Phrase';
import { BackButton } from '@/ui/dialogs/BackButton';
import type { IconName } from '@/ui/icons/iconSet';
import { EmptyState } from '@/ui/layout/EmptyState';
import { GrowingList } from '@/ui/layout/GrowingList';
import { Page, PageHeader, SectionTitle } from '@/ui/layout/Page';
import { ProfileRowIcon, type RowIconTone } from '@/ui/layout/ProfileRowIcon';
import './ProgressOverview.css';

/**
 * Shared with the parent, which uses these values as view names. A new one needs an entry in
 * SECTIONS, a note in SectionButtons and a branch in the parent.
 */
export type ProgressSection = 'regularity' | 'records' | 'achievements';

export interface BackLink {
  readonly label: string;
  readonly onBack: () => void;
}

interface ProgressOverviewProps {
  readonly summary: ProgressSummary;
  readonly exercises: readonly ExerciseProgress[];
  readonly achievements: readonly Achievement[];
  readonly library: readonly Exercise[];
  readonly today: LocalDate;
  /**
   * Required though it may be undefined, so a caller has to state that there is no way back
   * instead of forgetting it.
   */
  readonly back: BackLink | undefined;
  readonly onOpenSection: (section: ProgressSection) => void;
  readonly onOpenExercise: (exerciseId: string) => void;
}

/**
 * The order here is the order on screen. Each `id` also picks the card's note, forms its test id
 * and is the value passed to `onOpenSection`.
 */
const SECTIONS: readonly { id: ProgressSection; label: string; icon: IconName; tone: RowIconTone }[] = [
  { id: 'regularity', label: 'Регулярность', icon: 'calendar', tone: 'info' },
  { id: 'records', label: 'Рекорды', icon: 'trophy', tone: 'warning' },
  { id: 'achievements', label: 'Достижения', icon: 'target', tone: 'success' },
];

export function ProgressOverview(props: ProgressOverviewProps) {
  const { summary, back } = props;
  // Without a first date the header simply gets no subtitle, so the date formatter is never called
  // with an empty value.
  const since = summary.firstDate && (
    <span data-testid="progress-sub">
      С {formatPastDate(summary.firstDate, props.today)}
      <ClauseDot />
      {formatTrainingCount(summary.workouts)}
    </span>
  );
  // Zero workouts replaces both the cards and the list with one message. As soon as there is one
  // workout the section cards appear, even if no set has been recorded; ExerciseList then explains
  // the gap itself.
  return (
    <Page data-testid="client-progress">
      {back && <BackButton to={back.label} data-testid="progress-back" onClick={back.onBack} />}
      <PageHeader title="Прогресс" subtitle={since} />
      {summary.workouts === 0 ? (
        <Card data-testid="progress-empty">
          <EmptyState
            icon="trend"
            title="Тренировок пока не было"
            description="Прогресс появится после первой тренировки: веса, повторы и рекорды считаются из записанных подходов."
          />
        </Card>
      ) : (
        <>
          <SectionButtons {...props} />
          <ExerciseList {...props} />
        </>
      )}
    </Page>
  );
}

function SectionButtons({ summary, exercises, achievements, onOpenSection }: ProgressOverviewProps) {
  // Typed as a record over every section, so the compiler reports a section left without a note.
  // Records are added up across exercises: 2, 0 and 3 give 5. A sum of 0 is falsy and turns into
  // "пока нет", which keeps a bare zero off the card.
  const notes: Record<ProgressSection, string | number> = {
    regularity: summary.weekStreak > 0 ? weekStreakText(summary.weekStreak) : 'серии пока нет',
    records: sumOf(exercises, ({ records }) => records.length) || 'пока нет',
    achievements: earnedCountText(achievements),
  };
  return (
    <nav className="progress-sections" aria-label="Разделы прогресса">
      {SECTIONS.map(({ id, label, icon, tone }) => (
        <Card
          key={id}
          className="progress-section"
          data-testid={`progress-open-${id}`}
          onClick={() => onOpenSection(id)}
        >
          <span className="progress-section__marks">
            <ProfileRowIcon name={icon} tone={tone} size={18} />
            <RowChevron />
          </span>
          <span className="progress-section__label">{label}</span>
          <span className="progress-section__note">{notes[id]}</span>
        </Card>
      ))}
    </nav>
  );
}

function ExerciseList({ exercises, library, onOpenExercise }: ProgressOverviewProps) {
  // Reached only when there are workouts, so the text can say that training took place and just
  // the weights and repetitions are absent.
  if (exercises.length === 0) {
    return (
      <Card data-testid="progress-no-sets">
        <EmptyState
          icon="exercises"
          title="Подходы ещё не записаны"
          description="Тренировки прошли, но веса и повторы в них не отмечены. Как только тренер или вы отметите подходы, здесь появятся графики и рекорды."
        />
      </Card>
    );
  }
  // The heading counts all exercises, not the groups or the rows drawn so far. GrowingList works
  // on muscle groups, so its step of 2 is counted in whole groups and a group's card is never
  // split. `library` goes into the grouping along with the progress, and the callback hands up
  // only the exercise id, which the parent looks up again.
  return (
    <div className="stack" data-testid="progress-exercises">
      <SectionTitle>Упражнения · {exercises.length}</SectionTitle>
      <GrowingList items={groupProgressByMuscle(library, exercises)} step={2}>
        {({ group, items }) => (
          <Card key={group} variant="flat-list" data-testid="progress-exercise-group">
            <h3 className="progress-group__title">{group}</h3>
            {items.map((progress) => (
              <ExerciseProgressRow
                key={progress.exerciseId}
                progress={progress}
                onOpen={() => onOpenExercise(progress.exerciseId)}
              />
            ))}
          </Card>
        )}
      </GrowingList>
    </div>
  );
}
