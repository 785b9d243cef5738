/*
 * Turns a stored session or a prefill into the plain values of the session form, checks them, and
 * turns them back into a session. The form works with empty texts where the record has null or
 * undefined, so the two conversions must mirror each other. The package is the delicate part,
 * because its null and its undefined mean different things.
 */
import { isValidLocalDate } from '@/core/dates/localDate';
import { defined } from '@/core/fields';
import { normalizeDurationHours, sessionUnits, type Units } from '@/model/money/sessionUnits';
import type { Program } from '@/model/records/program';
import type { ServiceSessionType } from '@/model/records/service';
import type { Session, SessionStatus } from '@/model/records/session';
import type { LocalDate, TimeOfDay } from '@/model/records/values';
import { resolveProgramDayId } from '@/model/sessions/programStart';

export const DEFAULT_SESSION_TIME = '10:00';

/** The choice of package that means "never charge this session". */
export const NO_CHARGE = 'none';

/** What the session form holds. An empty text is "nothing chosen". */
export interface SessionEntry {
  readonly clientId: string;
  readonly programId: string;
  readonly dayId: string;
  readonly date: LocalDate;
  readonly time: TimeOfDay;
  readonly status: SessionStatus;
  readonly comment: string;
  /** Empty: the deduction rules choose. Otherwise `NO_CHARGE` or the id of a package. */
  readonly contractId: string;
  readonly sessionType: ServiceSessionType | null;
  readonly durationHours: Units;
}

export interface SessionPrefill {
  readonly clientId?: string | undefined;
  readonly programId?: string | null | undefined;
  readonly dayId?: string | null | undefined;
  readonly date?: LocalDate | undefined;
  readonly time?: TimeOfDay | undefined;
  readonly durationHours?: Units | undefined;
}

export function sessionFormInitialValues(
  initial: Session | undefined,
  prefill: SessionPrefill | undefined,
  today: LocalDate,
): SessionEntry {
  // A stored session replaces the prefill as a whole; the two are not mixed field by field.
  const source = initial ?? prefill;
  return {
    clientId: source?.clientId ?? '',
    programId: source?.programId ?? '',
    dayId: source?.dayId ?? '',
    date: source?.date ?? today,
    time: source?.time ?? DEFAULT_SESSION_TIME,
    status: initial?.status ?? 'planned',
    comment: initial?.comment ?? '',
    contractId: chosenPackage(initial),
    sessionType: initial?.sessionType ?? null,
    durationHours: initial ? sessionUnits(initial) : (prefill?.durationHours ?? 1),
  };
}

export function chosenPackage(session: Session | undefined): string {
  // Three cases: null is a decision not to charge and becomes `NO_CHARGE`, undefined leaves the
  // choice to the rules and becomes an empty text, and an id stays itself. Merging the first two
  // would make an uncharged session chargeable after an edit.
  return session?.contractId === null ? NO_CHARGE : (session?.contractId ?? '');
}

/** What the form doesn't show, such as the name of the plan, stays as `stored` has it. The series is its client's. */
export function sessionFromEntry(
  entry: SessionEntry,
  id: string,
  program: Program | undefined,
  stored?: Session,
): Session {
  // `stored` is spread first so that the form's values win over it. The package goes back the way
  // it came: 'none' to null, an empty text to undefined. A session handed to another client loses
  // its series.
  return defined({
    ...stored,
    id,
    clientId: entry.clientId,
    programId: entry.programId || null,
    dayId: resolveProgramDayId(program, entry.dayId) || null,
    date: entry.date,
    time: entry.time,
    status: entry.status,
    comment: entry.comment.trim(),
    sessionType: entry.sessionType,
    completedExerciseIds: stored?.completedExerciseIds ?? [],
    contractId: entry.contractId === NO_CHARGE ? null : entry.contractId || undefined,
    durationHours: normalizeDurationHours(entry.durationHours),
    recurrenceGroupId: stored?.clientId === entry.clientId ? stored.recurrenceGroupId : undefined,
  });
}

type SessionEntryErrors = Partial<Record<'clientId' | 'contractId' | 'date' | 'time', string>>;

/**
 * An object without keys means the entry is valid, as spreading `false` adds nothing.
 */
export function sessionEntryErrors(entry: SessionEntry, packageRequired: boolean): SessionEntryErrors {
  // `NO_CHARGE` is a text that isn't empty, so it satisfies a required package: the coach must
  // choose, but may choose not to charge.
  return {
    ...(!entry.clientId && { clientId: 'Выберите клиента' }),
    ...(packageRequired && !entry.contractId && { contractId: 'Выберите услугу для списания' }),
    ...(!isValidLocalDate(entry.date) && { date: 'Укажите дату' }),
    ...(!entry.time && { time: 'Укажите время' }),
  };
}
