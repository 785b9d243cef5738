/*
 * Offers the starting points of a workout plan as chips and explains the current one in a note
 * beneath. The previous workout and the empty plan are reported at once through onChoose, while
 * the program chip only asks the parent to open its list, since a day has still to be picked
 * there. The highlight comes from two places: the session's stored programId for the program, and
 * the source passed in for the other two.
 */
import { formatPastDate, formatShortPastDate } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import type { Session } from '@/model/records/session';
import { previousWorkoutSession } from '@/model/workouts/plan/planSources';
import { programDayOfSession } from '@/model/workouts/session/sessionReport';
import { useWorkoutSelector } from '@/state/CoachWorkoutScope';
import { Chip } from '@/ui/controls/Chip';
import { phrase } from '@/ui/controls/Phrase';
import { Icon } from '@/ui/icons/Icon';
import { usePersonName } from '@/workouts/screen/usePersonName';
import type { PlanSource } from './usePlanSource';

interface PlanSourceChoiceProps {
  readonly session: Session;
  /**
   * Null until something is chosen on this screen. The session may follow a program even then.
   */
  readonly source: PlanSource | null;
  readonly onChoose: (source: PlanSource) => void;
  readonly onOpenPrograms: () => void;
}

export function PlanSourceChoice({ session, source, onChoose, onOpenPrograms }: PlanSourceChoiceProps) {
  const programs = useWorkoutSelector((state) => state.programs);
  const previous = useWorkoutSelector((state) => previousWorkoutSession(state, session));
  const nameOf = usePersonName();
  const today = useToday();

  // The session's program goes first, whatever the source is, so a note appears even while the
  // source is null. Without a program, an empty or null source gives no note.
  function noteText(): string | null {
    const { program, day } = programDayOfSession(programs, session);
    if (program && day) return `${program.name} · ${day.name}. Вес — по прошлому разу.`;
    if (program) return `${program.name}: дня этой тренировки в программе больше нет.`;
    if (source?.kind === 'previous')
      return `Как ${formatPastDate(source.from.date, today)}. Вес — по итогам того раза.`;
    // Only a copy gets past this check, which also narrows the type so that source.from can be
    // read.
    if (source?.kind !== 'copy') return null;
    return `Копия: ${nameOf(source.from.clientId)}, ${formatPastDate(source.from.date, today)}. Вес — как в той тренировке.`;
  }
  const note = noteText();

  // The chips appear only when there is something to choose besides an empty plan: a previous
  // workout or at least one program.
  return (
    <>
      {(previous || programs.length > 0) && (
        <fieldset className="row row--wrap" aria-label="С чего начать">
          {previous && (
            <Chip
              icon={<Icon name="repeat" size={16} />}
              active={source?.kind === 'previous'}
              data-testid="wt-source-previous"
              onClick={() => onChoose({ kind: 'previous', from: previous })}
            >
              Как {formatShortPastDate(previous.date, today)}
            </Chip>
          )}
          {programs.length > 0 && (
            <Chip active={session.programId !== null} data-testid="wt-source-program" onClick={onOpenPrograms}>
              Программа
            </Chip>
          )}
          <Chip
            active={source?.kind === 'empty'}
            data-testid="wt-source-empty"
            onClick={() => onChoose({ kind: 'empty' })}
          >
            С нуля
          </Chip>
        </fieldset>
      )}
      {note && (
        <p className="small muted" data-testid="wt-source-note">
          {phrase(note)}
        </p>
      )}
    </>
  );
}
