/*
 * Holds the draft of a session and leads it to submit, in one step for a single record and in two
 * for a series. The draft `entry` and the repeat settings are state; the charge, the record to
 * save and the warnings are worked out anew from them on each render. With repeating on, the first
 * submit only opens a preview of the dates, and the second hands the built sessions to `onSubmit`.
 * Storing them, and closing the form, is left to the caller.
 */
import { useMemo, useState } from 'react';
import { todayLocalDate } from '@/core/dates/localDate';
import { createId } from '@/core/ids/createId';
import { countUsageEvent } from '@/core/usage/usageRecorder';
import { useUsageEvent } from '@/core/usage/useUsageEvent';
import { withSharedEvents } from '@/model/partner/partnerSchedule';
import type { Session } from '@/model/records/session';
import { coachWorkoutsAsSessions } from '@/model/schedule/calendar/calendarDays';
import { sessionTitle } from '@/model/schedule/calendar/calendarItems';
import { overlapWarning } from '@/model/schedule/overlaps/overlapWarning';
import { createSeriesButtonLabel } from '@/model/schedule/recurrence';
import { chargeChoice } from '@/model/schedule/session/chargeChoice';
import { keepsOtherExercises } from '@/model/schedule/session/keptExercises';
import { type SessionPrefill, sessionFormInitialValues, sessionFromEntry } from '@/model/schedule/session/sessionEntry';
import {
  defaultSeriesEnd,
  freeSeriesDates,
  MOST_SESSIONS_BY_COUNT,
  seriesSessions,
  sessionRepeatError,
} from '@/model/schedule/session/sessionSeries';
import { takenTimeText } from '@/model/schedule/session/takenTimeText';
import { byId } from '@/model/slices/sliceIndex';
import { mergeCoachWorkoutsIntoState } from '@/model/workouts/coach/coachWorkoutView';
import { usePartnerApi } from '@/persistence/services/usePartnerApi';
import { RepeatCountField, RepeatFields } from '@/schedule/repeat/RepeatFields';
import { useRepeat } from '@/schedule/repeat/useRepeat';
import { useAppState } from '@/state/store/storeHooks';
import { Checkbox } from '@/ui/forms/Checkbox';
import { Form } from '@/ui/forms/Form';
import { FormField, FormProblem } from '@/ui/forms/FormField';
import { TextInput } from '@/ui/forms/TextInput';
import { SeriesPreview } from './SeriesPreview';
import { SessionFields } from './SessionFields';

interface SessionFormProps {
  /** The session to edit; none for a new one. */
  readonly initial?: Session | undefined;
  /**
   * Starting values for a new session, read when the form mounts.
   */
  readonly prefill?: SessionPrefill | undefined;
  /** The coach's own workout: no client and no package. */
  readonly personal?: boolean | undefined;
  /** When given, «Моя тренировка» stands among the clients and leads there. */
  readonly onSelectPersonal?: (() => void) | undefined;
  /** One record, or a whole series. The form itself stores nothing. */
  readonly onSubmit: (sessions: readonly [Session, ...Session[]]) => void;
  /**
   * Called from the first step only. In the preview the same button goes back to the fields.
   */
  readonly onCancel: () => void;
}

/**
 * Editing never offers repeating, so a form with `initial` submits exactly one record. Hooks run
 * before any branch between fields and preview, which keeps the draft alive while the coach goes
 * back and forth.
 */
export function SessionForm({
  initial,
  prefill,
  personal = false,
  onSelectPersonal,
  onSubmit,
  onCancel,
}: SessionFormProps) {
  const state = useAppState();
  const partner = usePartnerApi();
  // Adds the partner's last known events to the own state, for the overlap warnings alone. Without
  // a partner service or a known schedule the list is empty and only own records count.
  const diary = useMemo(() => withSharedEvents(state, partner?.lastKnownSchedule() ?? []), [state, partner]);
  // The initial values are computed once, on mount. A later change of `initial` or `prefill`
  // doesn't reach the draft, so another session needs a freshly mounted form.
  const [entry, setEntry] = useState(() => sessionFormInitialValues(initial, prefill, todayLocalDate()));
  const [repeats, setRepeats] = useState(false);
  const { repeat, changeRepeat } = useRepeat(entry.date, defaultSeriesEnd);
  const [previewing, setPreviewing] = useState(false);
  useUsageEvent(initial ? null : 'flow:session.start');

  // Asked on each render, because a change of client, date or status in the entry may call for
  // another choice of package.
  const charge = chargeChoice(entry, initial, state);
  const program = byId(state.programs).get(entry.programId);
  // A new session carries an empty id here, since this record serves only for checks and display
  // until `submit` gives it a real one.
  const session = sessionFromEntry({ ...entry, contractId: charge.contractId }, initial?.id ?? '', program, initial);
  // A personal workout has to avoid the coach's other workouts, an ordinary one the clients'
  // sessions. The series dates are checked against this list.
  const taken = personal ? coachWorkoutsAsSessions(state.coachWorkouts) : state.sessions;
  const records = personal ? mergeCoachWorkoutsIntoState(state) : state;
  // Also tells which step is shown: null means the fields, a value means the preview. As it isn't
  // stored, the dates follow the state if records change while the preview is open.
  const series = previewing ? freeSeriesDates(entry, repeat, taken) : null;

  // Three outcomes: an edit goes out at once, a series not yet previewed only opens its preview,
  // and the rest get their ids and go out. The check for `initial` comes first, so an edited
  // record keeps its id.
  function submit() {
    if (initial) return onSubmit([session]);
    if (repeats && !series) return setPreviewing(true);
    // A function rather than a value, as a series needs a new id for each of its sessions. The
    // `rg` id, by contrast, is created once per submit and handed over for the series as a whole.
    const newId = () => createId(personal ? 'cw' : 'se');
    const [first, ...rest] = series
      ? seriesSessions(session, series.dates, createId('rg'), newId)
      : [{ ...session, id: newId() }];
    // A series with no free dates has no first session. The submit button is disabled then, and
    // this check also gives `onSubmit` the non-empty list its type demands.
    if (!first) return;
    countUsageEvent('flow:session.finish');
    onSubmit([first, ...rest]);
  }

  // Label outside the preview. With repeating on it reads «Далее →»; after that press `series` is
  // set, and the label is made from the number of dates, so with 8 free dates it is built for 8
  // sessions.
  const firstStepLabel = initial ? 'Сохранить' : repeats ? 'Далее →' : 'Создать тренировку';
  return (
    <Form
      testId="session-form"
      submitTestId="session-submit"
      submitLabel={series ? createSeriesButtonLabel(series.dates.length) : firstStepLabel}
      submitDisabled={series?.dates.length === 0}
      cancelLabel={series ? 'Назад' : 'Отмена'}
      changed={repeats}
      onSubmit={submit}
      onCancel={series ? () => setPreviewing(false) : onCancel}
    >
      {series ? (
        <SeriesPreview
          name={sessionTitle(session, byId(state.clients))}
          time={entry.time}
          repeat={repeat}
          overlap={overlapWarning(
            series.dates.map((date) => ({ ...session, date })),
            diary,
            true,
          )}
          {...series}
        />
      ) : (
        <>
          <SessionFields
            {...{ entry, session, charge, state, personal, onSelectPersonal }}
            takenText={repeats || personal ? null : takenTimeText(session, initial, state)}
            overlap={repeats ? null : overlapWarning([session], diary)}
            keepsExercises={initial !== undefined && keepsOtherExercises(session, initial, records)}
            firstClientId={initial?.clientId ?? prefill?.clientId}
            withStatus={!repeats}
            onChange={setEntry}
          />
          {!initial && (
            <>
              <hr />
              <Checkbox checked={repeats} testId="session-repeat-toggle" onChange={setRepeats}>
                Повторять
              </Checkbox>
            </>
          )}
          {repeats && (
            <RepeatFields
              repeat={repeat}
              testId="session-repeat"
              byCountLabel="После N тренировок"
              onChange={changeRepeat}
            >
              {repeat.endMode === 'count' ? (
                <RepeatCountField
                  label="Сколько тренировок"
                  max={MOST_SESSIONS_BY_COUNT}
                  testId="session-repeat-count"
                  repeat={repeat}
                  onChange={changeRepeat}
                />
              ) : (
                <FormField label="Последний день серии">
                  <TextInput
                    type="date"
                    value={repeat.until}
                    data-testid="session-repeat-until"
                    onChange={({ target }) => changeRepeat({ until: target.value })}
                  />
                </FormField>
              )}
              <FormProblem problem={sessionRepeatError(repeat, entry.date)} />
            </RepeatFields>
          )}
          <FormProblem problem={!entry.clientId && 'Выберите клиента перед созданием тренировки'} />
        </>
      )}
    </Form>
  );
}
