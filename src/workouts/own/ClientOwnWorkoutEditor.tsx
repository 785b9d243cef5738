/*
 * Edits one client workout on a local copy and goes back once a save or delete has gone through.
 * Two snapshots drive it: the copy being edited and the record last known to be stored, and a
 * difference between them makes leaving the page ask first. The day chips and the exercise cards
 * both replace the copy with a new workout object. Saving and deleting share one path, which shows
 * a failure on the page or, when the stored record turns out to be newer, loads that record into
 * both snapshots.
 */
import { useEffect, useRef, useState } from 'react';
import { formatDayMonth } from '@/core/dates/dateTexts';
import { addDays } from '@/core/dates/localDate';
import { sameValue } from '@/core/fields';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import type { Exercise } from '@/model/records/exercise';
import type { LocalDate } from '@/model/records/values';
import { shortDayLabel } from '@/model/schedule/calendar/calendarDays';
import { nextDates } from '@/model/workouts/client/clientWorkoutStatus';
import { clientWorkoutTimes, validateClientWorkout } from '@/model/workouts/client/clientWorkoutTexts';
import { NewerWorkoutError } from '@/persistence/coach/clientWorkoutCalls';
import { Button } from '@/ui/controls/Button';
import { Chip } from '@/ui/controls/Chip';
import { ClauseDot } from '@/ui/controls/Phrase';
import { BackButton } from '@/ui/dialogs/BackButton';
import { addLeaveGuard, LEAVE_QUESTION } from '@/ui/dialogs/leaveGuard';
import { useConfirm } from '@/ui/dialogs/useConfirm';
import { bringIntoView } from '@/ui/forms/bringIntoView';
import { FormFooter } from '@/ui/forms/FormFooter';
import { useSaving } from '@/ui/forms/useSaving';
import { Page, PageHeader, SectionTitle } from '@/ui/layout/Page';
import { Callout } from '@/ui/notices/Callout';
import { OwnWorkoutExercises } from './OwnWorkoutExercises';

interface ClientOwnWorkoutEditorProps {
  readonly workout: ClientWorkout;
  readonly isNew: boolean;
  /** The workout is over, and its record is corrected. */
  readonly isReport: boolean;
  readonly today: LocalDate;
  /** The heading while a workout is planned; a report has its own. */
  readonly title: string;
  readonly backTo: string;
  readonly library: readonly Exercise[];
  /** The client's own workouts: an added exercise takes its sets from the last of them. */
  readonly previousWorkouts: readonly ClientWorkout[];
  readonly onBack: () => void;
  readonly onSave: (workout: ClientWorkout) => Promise<unknown>;
  /**
   * Without it there is no delete button. For a new workout the button stays hidden even when this
   * is given.
   */
  readonly onDelete?: ((id: string) => Promise<unknown>) | undefined;
  /**
   * Words a failed save or delete for the user. It is not asked about a NewerWorkoutError, for
   * which the editor has its own text.
   */
  readonly failure: (error: unknown, action: 'save' | 'delete') => string;
}

/** Plans a client's own workout or, once it is done, corrects its report. It works on a copy until that is saved. */
export function ClientOwnWorkoutEditor(props: ClientOwnWorkoutEditorProps) {
  const { workout: given, isReport, today, onBack, onDelete, failure } = props;
  // Both states read the prop on mount alone. A different `workout` passed later changes neither
  // of them, so showing another record takes a remount, for example through a new key.
  const [workout, setWorkout] = useState(given);
  const [stored, setStored] = useState(given);
  const { saving, error, setError, save } = useSaving();
  const { ask, dialog } = useConfirm();
  // A start time settles which block is shown: with one, the workout keeps its day and gets a line
  // of text; without one, a workout that is not a report gets the day chips.
  const { start, end } = clientWorkoutTimes(given);
  const page = useRef<HTMLDivElement>(null);
  // False while a save or delete is running, so the leave question does not come up in the middle
  // of it.
  const unsaved = !saving && !sameValue(workout, stored);

  // The guard exists just as long as there are unsaved edits. What `addLeaveGuard` returns serves
  // as the effect's cleanup, so it runs when `unsaved` changes or the page unmounts; dropping the
  // `return` would leave old guards behind.
  useEffect(() => {
    if (!page.current || !unsaved) return;
    return addLeaveGuard(page.current, (leave) => ask({ ...LEAVE_QUESTION, onConfirm: leave }));
  }, [unsaved, ask]);

  // The common path of saving and deleting. `action` does nothing but choose the wording of a
  // failure; the work itself comes in as a function, so that `save` can start it.
  async function send(action: 'save' | 'delete', work: () => Promise<unknown>) {
    const explain = (reason: unknown) => {
      if (!(reason instanceof NewerWorkoutError)) return failure(reason, action);
      // Both snapshots must take the same record. If the user typed 45 kg over 40 while another
      // device stored 42, the page now shows 42 and counts as unchanged; the 45 has to be entered
      // again. Setting the copy alone would make the untouched new record look like an unsaved
      // edit.
      setWorkout(reason.stored);
      setStored(reason.stored);
      return 'Пока вы правили, тренировку изменили на другом устройстве. Здесь теперь новая запись — внесите правку ещё раз.';
    };
    // A failure gives a falsy result, so the user stays on the page with the message and the copy.
    if (await save(work, explain)) onBack();
  }

  function submit() {
    // A problem is a ready message and is shown in the same place as a failed save. Nothing is
    // sent then.
    const problem = validateClientWorkout(workout);
    if (problem) setError(problem);
    else void send('save', () => props.onSave(workout));
  }

  // Takes the delete function as an argument because `onDelete` is optional: the button has
  // already checked it, and that check would not carry over into this function.
  function askToDelete(remove: (id: string) => Promise<unknown>) {
    ask({
      variant: 'danger',
      title: 'Удалить тренировку?',
      message: 'Тренировка и отметки подходов удалятся — у вас и у тренера. Вернуть её будет нельзя.',
      onConfirm: () => send('delete', () => remove(workout.id)),
    });
  }

  return (
    <Page ref={page} narrow data-testid="client-own-editor">
      <BackButton to={props.backTo} onClick={() => onBack()} />
      <PageHeader title={isReport ? 'Изменить отчёт' : props.title} />
      {start || isReport ? (
        <p className="small muted" data-testid="own-editor-time">
          Самостоятельная
          <ClauseDot />
          {start ?? formatDayMonth(given.date)}
          {end && ` — ${end}`}. Меняется только отчёт, программа и время сохраняются.
        </p>
      ) : (
        <DayChoice
          first={given.date}
          chosen={workout.date}
          today={today}
          onChoose={(date) => setWorkout({ ...workout, date })}
        />
      )}
      <SectionTitle>Упражнения</SectionTitle>
      <OwnWorkoutExercises
        workout={workout}
        isReport={isReport}
        library={props.library}
        previousWorkouts={props.previousWorkouts}
        onChange={(changed) => {
          setWorkout(changed);
          // The message spoke of the workout as it was before this change, so it goes away with
          // it.
          setError(null);
        }}
      />
      {!props.isNew && onDelete && (
        <Button
          variant="danger"
          disabled={saving}
          data-testid="own-editor-delete"
          onClick={() => askToDelete(onDelete)}
        >
          Удалить тренировку
        </Button>
      )}
      {error && (
        <div key={error} ref={bringIntoView}>
          <Callout tone="danger" testId="own-editor-error">
            {error}
          </Callout>
        </div>
      )}
      <FormFooter>
        <Button disabled={saving} data-testid="own-editor-save" onClick={submit}>
          {saving ? 'Сохраняем…' : isReport ? 'Сохранить отчёт' : 'Сохранить'}
        </Button>
      </FormFooter>
      {dialog}
    </Page>
  );
}

interface DayChoiceProps {
  /** The day that the workout came with: it can be chosen again even when it is past. */
  readonly first: LocalDate;
  readonly chosen: LocalDate;
  readonly today: LocalDate;
  readonly onChoose: (date: LocalDate) => void;
}

/**
 * Offers the coming days and, if it is not among them, the workout's original day in front. A
 * workout from yesterday thus gets yesterday's chip first; one planned for tomorrow adds no chip,
 * which also keeps the dates unique as keys.
 */
function DayChoice({ first, chosen, today, onChoose }: DayChoiceProps) {
  const week = nextDates(today);
  // If today is a Monday, Monday and Tuesday get the words for today and tomorrow, and other days,
  // past ones included, get their short label.
  const nameOf = (date: LocalDate) =>
    date === today ? 'Сегодня' : date === addDays(today, 1) ? 'Завтра' : shortDayLabel(date);
  return (
    <>
      <SectionTitle>День</SectionTitle>
      <fieldset className="chip-row" aria-label="День тренировки">
        {(week.includes(first) ? week : [first, ...week]).map((date) => (
          <Chip key={date} active={date === chosen} data-testid="own-editor-day" onClick={() => onChoose(date)}>
            {nameOf(date)}
          </Chip>
        ))}
      </fieldset>
    </>
  );
}
