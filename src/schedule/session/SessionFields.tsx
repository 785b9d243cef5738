/*
 * Draws the inputs of the session form and reports edits through `onChange`, keeping no state of
 * its own. The parent owns the `entry`, derives `session` and `charge` from it and passes all
 * three back down, so an edit shows up only after the parent has rendered again. Most inputs
 * change one field of the entry; a new client or package goes through a model function instead,
 * which builds the next entry with the app state at hand. Choosing the coach's own workout leaves
 * the entry alone and calls `onSelectPersonal` when that is given.
 */
import { isKeyOf, isOneOf } from '@/core/narrow';
import { sortedByName } from '@/core/text/sortedByName';
import { isCurrentClient } from '@/model/clients/clientChoice';
import { sessionOverPackageWarning } from '@/model/money/charges/overPackageWarning';
import { payingPackage } from '@/model/money/charges/sessionPackage';
import type { AppState } from '@/model/records/appState';
import { COACH_WORKOUT_STATUSES } from '@/model/records/coachWorkout';
import type { Program } from '@/model/records/program';
import { SESSION_STATUSES, type Session, type SessionStatus } from '@/model/records/session';
import { COACH_WORKOUT_NAME } from '@/model/schedule/calendar/calendarItems';
import { type ChargeChoice, entryWithClient, entryWithContract } from '@/model/schedule/session/chargeChoice';
import { missedWishText } from '@/model/schedule/session/lateCancelPrompt';
import { NO_CHARGE, type SessionEntry, sessionEntryErrors } from '@/model/schedule/session/sessionEntry';
import { programHasSeveralDays } from '@/model/sessions/programStart';
import { SESSION_TYPE_LABELS } from '@/model/sessions/sessionTypeLabels';
import { SESSION_STATUS_LABELS } from '@/model/sessions/statusLabels';
import { byId } from '@/model/slices/sliceIndex';
import { COACH_SELF_CLIENT_ID } from '@/model/workouts/coach/coachWorkoutView';
import { bringIntoView } from '@/ui/forms/bringIntoView';
import { FormField } from '@/ui/forms/FormField';
import { Select } from '@/ui/forms/Select';
import { SessionDurationChips } from '@/ui/forms/SessionDurationChips';
import { Textarea } from '@/ui/forms/Textarea';
import { TextInput } from '@/ui/forms/TextInput';
import { TimeSelect } from '@/ui/forms/TimeSelect';
import { Callout } from '@/ui/notices/Callout';

/**
 * Statuses missing here have no hint: the lookup gives undefined and the status field is drawn
 * without helper text.
 */
const STATUS_HINTS: Partial<Record<SessionStatus, string>> = {
  no_show: 'Занятие спишется, если условие «Неявка без предупреждения» включено в регламенте клиента.',
  solo: 'Клиент занимался сам: занятие с пакета не списывается, упражнения идут в его историю и прогресс.',
};

/**
 * `entry` holds what the inputs show, while `session` and `charge` are worked out from it by the
 * parent. The three must come from the same render, or the warnings would speak of another choice
 * than the one on screen.
 */
interface SessionFieldsProps {
  readonly entry: SessionEntry;
  /** The entry as it would be saved. */
  readonly session: Session;
  /**
   * Its `contractId` is the choice in force, and it is used here in place of the one in `entry`.
   */
  readonly charge: ChargeChoice;
  /** Why the client can't come then. */
  readonly takenText: string | null;
  /** What else takes that time. */
  readonly overlap: string | null;
  /** The plan stays as it is, though its program or day is another one now. */
  readonly keepsExercises: boolean;
  readonly state: AppState;
  /** The client with whom the form opened: he stays among the choices even when he is archived. */
  readonly firstClientId: string | undefined;
  /**
   * The coach's own workout: the client list shrinks to that one option, the package field goes
   * away and the statuses come from a shorter source of their own.
   */
  readonly personal: boolean;
  /**
   * False hides the status field; the form does so while a series is being set up.
   */
  readonly withStatus: boolean;
  /**
   * Decides whether the coach's own workout is offered among the clients of an ordinary session.
   * Undefined leaves the option out.
   */
  readonly onSelectPersonal: (() => void) | undefined;
  readonly onChange: (entry: SessionEntry) => void;
}

/**
 * Values that the coach types are read from `entry`, while warnings about money, missed wishes and
 * the program are read from `session`, the record that saving would give. A time that is taken
 * hides the overlap callout, so that one clash isn't told twice.
 */
export function SessionFields(props: SessionFieldsProps) {
  const { entry, session, charge, takenText, state, personal, onSelectPersonal, onChange } = props;
  // Spreads the entry of this render, so two calls in one handler would not add up: the second
  // would drop the change of the first. Fields that change together must go in one call, as
  // `ProgramFields` does with program and day.
  const set = (change: Partial<SessionEntry>) => onChange({ ...entry, ...change });
  // Checked with the contract from `charge`, since the entry's own `contractId` may differ from
  // the choice that is shown and saved.
  const errors = sessionEntryErrors({ ...entry, contractId: charge.contractId }, charge.required);
  // A personal workout needs no list, as the coach's own option is added separately below.
  const clients = personal
    ? []
    : sortedByName(state.clients.filter((one) => isCurrentClient(one) || one.id === props.firstClientId));
  const statuses = personal ? COACH_WORKOUT_STATUSES : SESSION_STATUSES;
  // Stays undefined when the choice matches no contract in the options, for example when nothing
  // is to be charged. Then there is no type to compare with.
  const packageType = charge.options.find(({ contract }) => contract.id === charge.contractId)?.contract
    .sessionTypeSnapshot;
  // Needs both a contract on the record and a package that pays for it. The duration chips use it
  // for `deducts`, which is also off for a personal workout and for the status `solo`, whatever
  // package is chosen.
  const isCharged = Boolean(session.contractId && payingPackage(session, state));
  // The clock is read on each render, so the text follows the time of the last edit and doesn't
  // change by itself while the form stands idle.
  const missedWish = missedWishText(session, state, new Date());
  // Both types must be set before they can differ: a session with no type given, or one without a
  // package, raises no remark. It is only a remark and adds nothing to `errors`.
  const typeDiffers = packageType && entry.sessionType && entry.sessionType !== packageType;

  // The coach's own option carries a special id instead of a client's, so it has to be caught
  // before `entryWithClient` would take it for a client. In the personal form it is the single
  // option, so there is nothing else to switch to.
  function chooseClient(clientId: string) {
    if (clientId === COACH_SELF_CLIENT_ID && onSelectPersonal) onSelectPersonal();
    else onChange(entryWithClient(entry, clientId, state));
  }

  return (
    <>
      <FormField label="Клиент" problem={errors.clientId}>
        <Select
          value={entry.clientId}
          data-testid="session-client"
          onChange={({ target }) => chooseClient(target.value)}
        >
          {!personal && <option value="">Выберите клиента</option>}
          <NamedOptions records={clients} />
          {(personal || onSelectPersonal) && <option value={COACH_SELF_CLIENT_ID}>{COACH_WORKOUT_NAME}</option>}
        </Select>
      </FormField>
      {!personal && charge.offered && (
        <ChargeField
          charge={charge}
          problem={errors.contractId}
          warning={session.contractId ? sessionOverPackageWarning(session, state) : null}
          onChange={(contractId) => onChange(entryWithContract(entry, contractId, state))}
        />
      )}
      <FormField
        label="Формат занятия"
        helperText={typeDiffers && `Тип занятия не совпадает с типом в договоре (${SESSION_TYPE_LABELS[packageType]})`}
      >
        <Select
          value={entry.sessionType ?? ''}
          data-testid="session-type-select"
          onChange={({ target: { value } }) => set({ sessionType: isKeyOf(SESSION_TYPE_LABELS, value) ? value : null })}
        >
          <option value="">— не указан —</option>
          <NamedOptions records={Object.entries(SESSION_TYPE_LABELS).map(([id, name]) => ({ id, name }))} />
        </Select>
      </FormField>
      <div className="form-row">
        <FormField label="Дата" problem={errors.date}>
          <TextInput
            type="date"
            value={entry.date}
            data-testid="session-date"
            onChange={({ target }) => set({ date: target.value })}
          />
        </FormField>
        <FormField label="Время" problem={errors.time ?? takenText} error={takenText}>
          <TimeSelect value={entry.time} testId="session-time" onChange={(time) => set({ time })} />
        </FormField>
      </div>
      <SessionDurationChips
        value={entry.durationHours}
        time={entry.time}
        deducts={!personal && entry.status !== 'solo' && isCharged}
        testId="session-duration"
        onChange={(durationHours) => set({ durationHours })}
      />
      {props.overlap && !takenText && (
        <Callout tone="warning" testId="session-overlap">
          {props.overlap}
        </Callout>
      )}
      <div className="form-field">
        <ProgramFields session={session} programs={state.programs} onChange={set} />
        {props.keepsExercises && (
          <p className="form-field__helper" data-testid="session-keeps-exercises">
            Собранные упражнения останутся прежними. Сменить их: «Открыть тренировку» → «Программа».
          </p>
        )}
      </div>
      {props.withStatus && (
        <FormField label="Статус" helperText={STATUS_HINTS[entry.status]}>
          <Select
            value={entry.status}
            data-testid="session-status"
            onChange={({ target: { value } }) => isOneOf(SESSION_STATUSES, value) && set({ status: value })}
          >
            <NamedOptions records={statuses.map((id) => ({ id, name: SESSION_STATUS_LABELS[id].label }))} />
          </Select>
        </FormField>
      )}
      {missedWish && (
        <div ref={bringIntoView}>
          <Callout tone="warning" testId="session-missed-wish">
            {missedWish}
          </Callout>
        </div>
      )}
      <FormField label={personal ? 'Комментарий' : 'Комментарий тренера'}>
        <Textarea
          rows={2}
          placeholder="Необязательно"
          value={entry.comment}
          onChange={({ target }) => set({ comment: target.value })}
        />
      </FormField>
    </>
  );
}

/**
 * `problem` belongs to the field itself, while `warning` appears as a callout under it and can
 * stand there together with a valid choice.
 */
interface ChargeFieldProps {
  readonly charge: ChargeChoice;
  readonly problem: string | undefined;
  readonly warning: string | null;
  /**
   * Gets a contract id, `NO_CHARGE`, or an empty string for the option that charges no existing
   * package.
   */
  readonly onChange: (contractId: string) => void;
}

/**
 * Offers the packages, no charge at all, and an empty choice whose meaning depends on `charge`.
 * When a choice is required, the empty option is a disabled prompt that can't be picked again.
 * When no package is usable, it is a real answer: charge later if the package is paused, otherwise
 * leave a debt for a new one.
 */
function ChargeField({ charge, problem, warning, onChange }: ChargeFieldProps) {
  return (
    <>
      {/* A narrow list cuts off what is left on the package. */}
      <FormField
        label="Списать с"
        problem={problem}
        helperText={charge.options.find(({ contract }) => contract.id === charge.contractId)?.label}
      >
        <Select
          value={charge.contractId}
          data-testid="contract-id-select"
          onChange={({ target }) => onChange(target.value)}
        >
          {charge.required && (
            <option value="" disabled>
              — Выберите услугу —
            </option>
          )}
          {!charge.hasUsable && (
            <option value="">{charge.paused ? 'Позже — пакет на паузе' : 'В долг — с нового пакета'}</option>
          )}
          <option value={NO_CHARGE}>Не списывать</option>
          <NamedOptions records={charge.options.map(({ contract, label }) => ({ id: contract.id, name: label }))} />
        </Select>
        {!charge.hasUsable && (
          <p className="form-field__helper" data-testid="contract-no-package-hint">
            {charge.paused
              ? 'Пакет на паузе — списать занятие предложит карточка клиента, когда вы его возобновите'
              : 'Действующего пакета нет — долг виден в карточке клиента, «Финансы»'}
          </p>
        )}
      </FormField>
      {warning && (
        <Callout tone="warning" testId="contract-debt-hint">
          {warning}
        </Callout>
      )}
    </>
  );
}

interface ProgramFieldsProps {
  readonly session: Session;
  readonly programs: readonly Program[];
  /**
   * Receives only the changed fields; the caller merges them into the entry.
   */
  readonly onChange: (change: Partial<SessionEntry>) => void;
}

/**
 * Shows the program and day of the record to be saved, not the raw entry, so the coach sees what
 * would be stored. Choosing a program clears the day in the same change, because a day id of the
 * old program means nothing in the new one.
 */
function ProgramFields({ session: { programId, dayId }, programs, onChange }: ProgramFieldsProps) {
  // Undefined without a program, or when its id is no longer in the list; the day field is then
  // left out. It is also left out for a program without several days, where there is nothing to
  // choose.
  const program = byId(programs).get(programId ?? '');
  return (
    <div className="form-row">
      <FormField label="Программа">
        <Select
          value={programId ?? ''}
          data-testid="program-select"
          onChange={({ target }) => onChange({ programId: target.value, dayId: '' })}
        >
          <option value="">Без программы</option>
          <NamedOptions records={sortedByName(programs)} />
        </Select>
      </FormField>
      {program && programHasSeveralDays(program) && (
        <FormField label="День программы">
          <Select
            value={dayId ?? ''}
            data-testid="program-day-select"
            onChange={({ target }) => onChange({ dayId: target.value })}
          >
            <NamedOptions records={program.days} />
          </Select>
        </FormField>
      )}
    </div>
  );
}

/**
 * Each id serves as both React key and option value, so ids must be unique within a list. The
 * order is kept as given, and sorting is up to the caller.
 */
function NamedOptions({ records }: { readonly records: readonly { readonly id: string; readonly name: string }[] }) {
  return records.map(({ id, name }) => (
    <option key={id} value={id}>
      {name}
    </option>
  ));
}
