/*
 * Builds the checklists of first steps for a coach and for a client, and tells when a checklist is
 * finished. Each builder works out `done` afresh from the state or facts it is given and stores
 * nothing, so a step turns pending again once its data is gone. Both lists pass through
 * `listedSteps`, which drops the steps whose state is unknown, and `allFirstStepsDone` then judges
 * only what is left.
 */
import { withoutDeletedClients } from '@/model/clients/withoutDeletedClients';
import type { AppState } from '@/model/records/appState';
import { isRegulationConfigured } from '@/model/regulation/effectivePolicy';

export type CoachStepId = 'hours' | 'client' | 'package' | 'workout' | 'invite' | 'telegram' | 'rules' | 'notebook';

/**
 * The default `string` lets `allFirstStepsDone` take the steps of either checklist, while each
 * builder keeps its own narrow set of ids.
 */
export interface FirstStep<Id extends string = string> {
  readonly id: Id;
  readonly title: string;
  /** Shown while the step is pending. */
  readonly hint: string;
  readonly done: boolean;
  /** It never keeps the checklist on screen. */
  readonly optional?: boolean;
}

/** Null: the server has not told, and the step is not listed. */
interface CoachServerFacts {
  readonly hasClientWithApp: boolean | null;
  readonly telegramOn: boolean | null;
}

type CoachDocument = Pick<AppState, 'availabilityRules' | 'clients' | 'activeContracts' | 'sessions' | 'regulation'>;

/**
 * The steps come out in the order written here. A session of whatever status completes `workout`,
 * so one with `fromNotebook` completes both `workout` and `notebook`. A deleted client doesn't
 * complete `client`. With both server facts null, six of the eight steps are listed.
 */
export function coachFirstSteps(state: CoachDocument, facts: CoachServerFacts): readonly FirstStep<CoachStepId>[] {
  return listedSteps<CoachStepId>([
    {
      id: 'hours',
      title: 'Рабочие часы',
      hint: 'Клиент увидит свободное время и сможет записаться сам',
      done: state.availabilityRules.length > 0,
    },
    {
      id: 'client',
      title: 'Первый клиент',
      hint: 'Карточка: имя, цель, контакты',
      done: withoutDeletedClients(state.clients).length > 0,
    },
    {
      id: 'package',
      title: 'Пакет занятий',
      hint: 'Сначала услуги и цены, потом пакет в карточке клиента — от него считаются остаток и долги',
      done: state.activeContracts.length > 0,
    },
    {
      id: 'workout',
      title: 'Первая тренировка',
      hint: 'Запланируйте в календаре — проведённая спишется с пакета',
      done: state.sessions.length > 0,
    },
    {
      id: 'invite',
      title: 'Клиент в приложении',
      hint: '«Пригласить» в карточке клиента — он увидит расписание, остаток и план',
      done: facts.hasClientWithApp,
    },
    {
      id: 'telegram',
      title: 'Уведомления в Telegram',
      hint: 'Бот напишет, когда клиент запишется, отменит, сообщит об оплате или напишет в чате',
      done: facts.telegramOn,
    },
    {
      id: 'rules',
      title: 'Правила занятий · по желанию',
      hint: 'Отмена, перенос, сгорание пакета — клиент согласится с ними при подключении',
      done: isRegulationConfigured(state.regulation),
      optional: true,
    },
    {
      id: 'notebook',
      title: 'Тренировки из тетради · по желанию',
      hint: 'Вели клиентов на бумаге — перенесите записи по фото страницы, кнопка в карточке клиента',
      done: state.sessions.some((session) => session.fromNotebook),
      optional: true,
    },
  ]);
}

export type ClientStepId = 'card' | 'telegram' | 'schedule' | 'balance';

interface ClientFacts {
  readonly hasCard: boolean;
  /** Null: the server has not told, and the step is not listed. */
  readonly telegramOn: boolean | null;
  readonly hasBookingOrWorkout: boolean;
  /** The steps that he has had a look at. */
  readonly seen: readonly string[];
}

/**
 * Of the ids in `seen` only `balance` is looked up; the other steps depend on facts of their own,
 * and having looked at them changes nothing.
 */
export function clientFirstSteps(facts: ClientFacts): readonly FirstStep<ClientStepId>[] {
  return listedSteps<ClientStepId>([
    {
      id: 'card',
      title: 'Заполните карточку',
      hint: 'Фото, телефон, пол и дата рождения — нормы в «Составе тела» точнее',
      done: facts.hasCard,
    },
    {
      id: 'telegram',
      title: 'Уведомления в Telegram',
      hint: 'Бот напишет о переносе занятия; ему же можно прислать фото анализа',
      done: facts.telegramOn,
    },
    {
      id: 'schedule',
      title: 'Расписание',
      hint: 'Свободное время тренера — запишитесь на удобное; на занятое 🔔 — сообщим, когда освободится',
      done: facts.hasBookingOrWorkout,
    },
    {
      id: 'balance',
      title: 'Остаток занятий',
      hint: 'Вкладка «Баланс»: сколько занятий осталось и оплаты',
      done: facts.seen.includes('balance'),
    },
  ]);
}

export function allFirstStepsDone(steps: readonly FirstStep[]): boolean {
  // A step without `optional` is a required one. An empty list counts as finished, since `every`
  // holds for no elements.
  return steps.every(({ done, optional }) => done || optional);
}

function listedSteps<Id extends string>(
  steps: readonly (Omit<FirstStep<Id>, 'done'> & { readonly done: boolean | null })[],
): FirstStep<Id>[] {
  // The test is for null and not for a falsy value, because false means a pending step that must
  // stay listed. Taking `done` out and putting it back lets its type narrow to a plain boolean.
  return steps.flatMap(({ done, ...step }) => (done === null ? [] : [{ ...step, done }]));
}
